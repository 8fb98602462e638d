#pragma once

#include "engine/base/ref.h"

#include <functional>

class MessagePopup;

// The question of GameDataManager::OpenRecordPanel: is the hero to join for gems?
struct UnlockConfirmation {
    Ref<MessagePopup> popup;
    int price = 0;
    int recordId = 0;  // the hero
    std::function<void()> onUnlocked;

    void Confirm() const;
    void Cancel() const;
};
