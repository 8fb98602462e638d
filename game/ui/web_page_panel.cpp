#include "game/ui/web_page_panel.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"
#include "game/core/object_pool.h"
#include "game/data/tables/localization.h"
#include "game/services/platform_service_host.h"
#include "game/ui/names.h"

#include <cmath>

static PlatformServiceHost& Host() { return PlatformServiceHost::get_Instance(); }

// Whoever had opened it hears of it, also when another one takes its place.
void WebPagePanel::EndPage() {
    closed = true;
    if (const auto call = std::exchange(whenClosed, nullptr)) call();
}

void WebPagePanel::Open(const std::string& url, int wanted) {
    EndPage();
    kind = wanted;
    if (kind == privacy || kind == terms) {
        title = Localization::Get(kind == privacy ? Texts::privacy : Texts::terms);
        top = 100;
        hasHeader = true;
    }
    const Vec3 scale = Service<Scene>().root.Find("Canvas")->transform.localScale;
    const auto pixels = [](float scale, int units) {
        return static_cast<int>(std::ceil(scale * static_cast<float>(units)));
    };
    Host().Show(pixels(scale.y, top), pixels(scale.y, bottom), pixels(scale.x, left), pixels(scale.x, right));
    Host().OpenUrl(url);
    closed = false;
}

static void OnPageMessage(const std::optional<std::string>&) { Host().CallJS("Answer", Texts::pageRead); }

void WebPagePanel::OpenLocalPage() {
    EndPage();
    Host().RegisterJsHandler(Pages::read, OnPageMessage);
    Host().Show(top, bottom, left, right);
    Host().OpenStreamingAsset(Pages::stored);
    closed = false;
}

void WebPagePanel::Close() {
    Host().Close();
    ObjectPool::Recycle(gameObject);
    EndPage();
}

void WebPagePanel::Update() {
    if (Input::WentDown("Escape")) Close();
}
