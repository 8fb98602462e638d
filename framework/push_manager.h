#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

struct PushModel {  // a notice as others may describe it
    std::string pushIdentifier = {}, title = {}, subtitle = {}, bodyStr = {}, soundName = {}, repeats = {},
                timeInterval = {}, useDateMatching = {};
    int badgeNum = 0, weekday = 0, hour = 0;
};

// Notices of the desktop, which come when their time has come, also after the game has ended.
class BRINDLEKIT PushManager {
public:
    static PushManager& shareManager();

    void setLocalNotificationWithID(const std::string& id, const std::string& title, const std::string& body,
                                    int delayInSeconds);  // takes the place of the last one with this id
    void cancleLocalNotificationWithID(const std::string& id);
    void cancleAllLocalNotification();

    void checkUserNotificationEnable();  // asks the player to allow them, if they aren't
    void showAlertView();
    void goToAppSystemSetting() {}  // no desktop has a page for one game

    void didFinishLaunchingWithOptions();
    void didReceiveRemoteNotification(const Json& payload);  // none comes by itself
    void fireBasePushInitWithApplication();
};

}
