#pragma once

#include "framework/brindlekit.h"

namespace Brindlekit {

// What can be known of this machine, this program and its window.
class BRINDLEKIT Unitls {
public:
    static std::shared_ptr<ViewController> getRootViewController();
    static bool isEmpty(const Json& value);
    static Error createErrorWith(const std::string& description, const std::string& reason,
                                 const std::string& suggestion);

    static std::string iPhoneType();  // "x86_64 Simulator x64"
    static Text getDeviceIDFA();      // of advertising: none until the player allows it
    static Text getDeviceIDFV();      // random, made once
    static Text getDeviceUdid();      // that of getDeviceIDFV
    static std::string getUserPhoneName();
    static std::string getDeviceSystomVersion();
    static Json getDeviceInfo();
    static std::string getCarrierName();
    static std::string getDeviceVersion();
    static std::string getCurrentNetworkState();  // "WIFI", "4G", "Unknown"
    static std::string getNet_WWAN_Type();
    static std::string getLocalTimeZoneWithNeedGTM(bool needGTM);
    static std::string getLocalTimeZoneName();
    static std::string getDevMacAddress();  // empty when there is none
    static std::string getMacAddress() { return getDevMacAddress(); }
};

class BRINDLEKIT ToolsManagerDelegate {
public:
    virtual ~ToolsManagerDelegate() = default;
    virtual void authComplateWithTypeName(const std::string& /*type*/, bool /*granted*/, bool /*firstTime*/) {}
};

// The same for the game, in parts with other words. Its permissions are always denied, and it asks for none.
class BRINDLEKIT ToolsManager {
public:
    static ToolsManager& sharedM();

    bool isAbnormityScreen() const;  // does something hide the edge of the screen?
    float getStatusBarHeight() const { return isAbnormityScreen() ? 44 : 20; }
    Text getDeviceIDFA() const { return Unitls::getDeviceIDFA(); }
    Text getDeviceIDFV() const { return Unitls::getDeviceIDFV(); }
    Text getDeviceUdid() const { return Unitls::getDeviceUdid(); }
    std::string getUserPhoneName() const { return Unitls::getUserPhoneName(); }
    std::string getDeviceSystomVersion() const { return Unitls::getDeviceSystomVersion(); }
    Json getDeviceInfo() const;
    std::string getCarrierName() const { return Unitls::getCarrierName(); }
    std::string getDeviceVersion() const { return Unitls::getDeviceVersion(); }
    std::string getCurrentNetworkState() const;  // "WIFI", "MOBILE_NETWORK", "NO_NETWORK"
    std::string deviceVersion() const;           // "iPhone 5S"; a machine without such a name has its own

    bool hasAuthorizeWithType(int) const { return false; }
    void authorizeWithType(int) {}
    void showAlertViewWithTitle(const std::string&, const std::string&, const std::string&, const std::string&) {}

    std::weak_ptr<ToolsManagerDelegate> delegate;
};

BRINDLEKIT bool IsNotched();  // by the size of the window: layouts then keep more room above

}
