#pragma once

#include "game/progress/gear/equip_data.h"

// What the player does with his gear, wherever he sees it.
void OpenGear(EquipItem& piece);                               // in full; he can wear, take off or replace it
void ShowStatChangeToasts(const EquipData::Changes& changes);  // one for each value that has changed
void AutoEquip();
