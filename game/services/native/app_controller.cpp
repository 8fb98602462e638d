#include "game/services/native/app_controller.h"
#include "engine/base/log.h"
#include "framework/ad_manager.h"
#include "framework/login_manager.h"
#include "framework/push_manager.h"
#include "framework/toolkit.h"
#include "game/services/native/utilities.h"

using namespace Brindlekit;

bool AdmobSorrelMobileAppController::didFinishLaunchingWithOptions() {
    if (AdManager::sharedManager().isCanGetIDFA) LogNote("当前能获取IDFA");
    PushManager::shareManager().didFinishLaunchingWithOptions();
    LoginManager::shareM().didFinishLaunchingWithOptions();
    return true;
}

void AdmobSorrelMobileAppController::didReceiveRemoteNotification(const std::string& json) {
    PushManager::shareManager().didReceiveRemoteNotification(convertJsonStringToNSDictionary(json).value_or(nullptr));
}

bool AdmobSorrelMobileAppController::continueUserActivity(const std::string& address) {
    AdManager::sharedManager().continueUserActivity(address);
    return true;
}

bool AdmobSorrelMobileAppController::openURL(const std::string& address) {
    AdManager::sharedManager().openURL(address);
    LoginManager::shareM().openURL(address);
    return true;
}

bool QorvAppController::didFinishLaunchingWithOptions() {
    AdmobSorrelMobileAppController::didFinishLaunchingWithOptions();
    StartPlatformServices();
    return true;
}
