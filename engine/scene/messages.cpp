#include "engine/scene/messages.h"
#include "engine/scene/scene.h"

#include <fmt/format.h>

void Messages::Post(std::string object, std::string method, std::string text) {
    Messages& messages = Service<Messages>();
    const std::lock_guard lock(messages.mutex);
    messages.waiting.push_back({std::move(object), std::move(method), std::move(text)});
}

static void Send(const std::string& name, const std::string& method, const std::string& text) {
    const Ref<GameObject> byPath = Service<Scene>().root.Find(name);
    if (const Ref<GameObject> object = byPath ? byPath : Scene::Find(name))
        for (const auto& each : object->Components())
            if (const Type::Method* found = each->type.FindMethod(method)) return found->Call(*each, {text});
    Log(fmt::format("message: nobody answers to {}.{}", name, method));
}

void Messages::Deliver() {
    std::vector<Message> due;
    if (const std::lock_guard lock(mutex); !held) due.swap(waiting);
    for (const Message& each : due) Guard(nullptr, "message", [&] { Send(each.object, each.method, each.text); });
}
