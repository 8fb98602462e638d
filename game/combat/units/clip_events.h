#pragma once

#include <string>

class ActorBase;

// What clips and timelines can call on any actor, besides its own methods.
void PlaySound(ActorBase& actor, const std::string& sound);
void SpawnEffect(ActorBase& actor, const std::string& effect, float ahead, float right, float yaw);  // it stays there
void AttachEffect(ActorBase& actor, const std::string& effect);  // it goes with the actor
void PlayChildEffect(ActorBase& actor, int index);               // one of the particles in its body
// An object of the pool that repeats in its place what the actor does, by a clip of the object's name.
void SpawnAfterimage(ActorBase& actor, const std::string& name);
