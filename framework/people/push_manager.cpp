#include "framework/push_manager.h"
#include "framework/core/kit.h"
#include "framework/local_data_m.h"
#include "framework/platform/notification_center.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

namespace Brindlekit {

PushManager& PushManager::shareManager() { return Shared<PushManager>(); }

void PushManager::setLocalNotificationWithID(const std::string& id, const std::string& title, const std::string& body,
                                             int delayInSeconds) {
    if (delayInSeconds <= 0) {
        Log("Korvane-设置本地推送失败，seconds必须是大于0的正整数");
        return;
    }
    const double date = NotificationCenter::Now() + delayInSeconds;
    Shared<NotificationCenter>().Add(id, title, body, date, [id](const Text& error) {
        if (error) Log("Korvane-添加推送失败,ID:" + id + " " + *error);
        else LogDebug("Korvane-成功添加推送,ID:" + id);
    });
}

void PushManager::cancleLocalNotificationWithID(const std::string& id) {
    if (LocalDataM::sharedM().needDebugLog)
        Shared<NotificationCenter>().Pending([](const std::vector<std::string>& ids) {
            for (const std::string& each : ids) Log("Korvane-存在的ID:" + each);
        });
    Shared<NotificationCenter>().Remove(id);
    LogDebug("Korvane-移除currentID:" + id);
}

void PushManager::cancleAllLocalNotification() { Shared<NotificationCenter>().RemoveAll(); }

void PushManager::checkUserNotificationEnable() {
    Shared<NotificationCenter>().IsAllowed([this](bool isAllowed) {
        LogDebug(isAllowed ? "Korvane-打开了通知" : "Korvane-关闭了通知");
        if (!isAllowed) showAlertView();
    });
}

void PushManager::showAlertView() {
    Unitls::getRootViewController()->Ask(
        {.title = "通知", .text = "未获得通知权限，请前去设置", .no = "取消", .yes = "设置"}, Once([this](bool yes) {
            if (yes) goToAppSystemSetting();
        }));
}

void PushManager::didFinishLaunchingWithOptions() { fireBasePushInitWithApplication(); }

void PushManager::fireBasePushInitWithApplication() {
    if (!LocalDataM::sharedM().needDebugLog) return;  // there is nothing to allow, only something to tell
    Shared<NotificationCenter>().IsAllowed(
        [](bool isAllowed) { Log(std::string("Korvane-iOS10以上推送权限:") + (isAllowed ? "开启" : "关闭")); });
}

void PushManager::didReceiveRemoteNotification(const Json& payload) { LogDebug("Korvane-" + WriteJson(payload)); }

}
