#pragma once

#include "engine/base/services.h"
#include "engine/base/type.h"

// A call of an action by name, written as Name(argument, argument).
class SkillInfo {
public:
    SkillInfo(const Type& actor, const std::string& text);  // throws when there is no such action, or it takes others

    void Invoke(Object& target) const;  // a mistake costs this call and a log line

private:
    const Type::Method* method;
    Value::List arguments;
};

// A scripted skill: what a monster does when. assets/timelines/monsters.txt has them all, and explains itself.
struct SkillTimeline {
    struct Moment {
        float time;  // seconds of animation time after the start
        std::vector<SkillInfo> calls;

        void Run(Object& target) const;
    };
    int id = 0;
    float minRange = 0, maxRange = 0;  // distances to the hero at which it makes sense
    std::vector<Moment> moments = {};  // in the order in which their times first stand there
};

class SkillTimelineLibrary {
public:
    void SetUp();  // after ResourceVersion: newer skills lie over the game's own
    // Adds skills; of those with one id, the first counts. A bad line is logged with its place, and only that call is
    // missing, or the skill.
    void Read(const std::string& text, bool onlyWhole = false);

    static const SkillTimeline* Find(int id);  // null, and a log line, when there is none

private:
    std::vector<SkillTimeline> timelines;
};
