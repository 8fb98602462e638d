#include "game/ui/popups/shop/agreement_panel.h"
#include "engine/system/application.h"
#include "game/data/program/app_config.h"
#include "game/online/consent.h"

static std::string PolicyUrl() { return AppConfigJson::GetPlatformValue("policyUrl").ToStringValue(); }

void AgreementPanel::OnEnter() {
    BasePanel::OnEnter();
    hasPolicy = !PolicyUrl().empty();
}

void AgreementPanel::Agree() {
    CloseTop();
    Consent::Give();
    if (const auto call = std::exchange(onAgreed, nullptr)) call();
}

void AgreementPanel::Decline() { Application::Quit(); }

void AgreementPanel::OpenPolicy() { Application::OpenUrl(PolicyUrl()); }
