#pragma once

// The upgrades of all heroes: with the level that gives them, or when the first chapter is finished.
bool IsUpgradesTabOpen();
