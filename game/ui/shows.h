#pragma once

#include "engine/scene/prefab.h"
#include "engine/scene/wired_event.h"
#include "game/ui/facts.h"

#include <deque>
#include <optional>

// Prefabs show by themselves what the panel above them knows, so nobody sets a label by hand. A panel keeps its facts in
// plain fields, and its types.cpp names them:
//     class ToyShop : public BasePanel {
//     public:
//         std::vector<Toy> toys;
//         int left = 0;
//         void Refresh() override { left = ...; }  // in every frame, so it only does what is quick
//         void Buy(int toy);
//     };
// Its prefab says what is seen where:
//     "Left": { "Text": {}, "Shows": { "text": "shop_left", "with": ["left"], "when": "left" } },
//     "Toys": { "Layout": {}, "Rows": { "of": "toys", "cell": "prefabs/ui/shop/toy.json" } }
// Each cell knows the fields of its entry, then whatever is known above it, also in a list within a list. Its buttons
// call the panel's methods with the number of the cell: "onClick": ["Buy"].
// What does not change costs next to nothing.
//
// Three kinds of words stand in the fields of Shows:
// - facts: "price", or in labels "left as time": see number_text.h. Others: percent, bonus, bonus percent;
// - conditions: "canClaim", "!canClaim", "page=2", "state=Claimed", "page={index}";
// - names of assets, with facts in braces: "icons/{icon}", "item_{id}", and perhaps with a condition: "berry when isDear".
class Shows : public Shown {
public:
    // Beside a Text: a key of assets/texts, whose {} take the values of `with`. Without a key the first value stands alone.
    std::string text;
    std::vector<std::string> with;

    std::string picture;  // beside an Image
    std::string color;    // beside whatever is drawn
    std::string share;    // beside a Slider or filled Image: a fact from 0 to 1, or "done/target"
    std::string when;     // the object is seen only while this condition holds
    std::string usable;   // the Button beside can be pressed only while this condition holds
    std::string chosen;   // the Toggle beside is on while this condition holds, and a finger makes it hold
    std::string pale;     // the CanvasGroup beside is pale while this condition holds: what cannot be chosen now
    // An Animator beside gets the facts that its clips name: "during": "canClaim".

    void Awake() override;
    void OnEnable() override { isFresh = false; }
    void ShowFacts() override;

private:
    void Apply();
    void ShowText();
    void ShowShare();
    void ShowMotion();
    void Choose(bool isOn);

    Fact& Know(const std::string& name);
    bool Holds(std::string_view condition);
    Value Fill(const std::string& words);  // puts in the facts
    Value Pick(const std::string& words, std::optional<Value>& usual, const Value& now);

    std::deque<Fact> facts;  // all that it has asked for; they stay where they are
    std::optional<Value> usualPicture, usualColor;
    bool isFresh = false;
    int edition = 0;  // of the texts
};

class CellList;

// What a cell stands for: the entry of a list, which is also known as "index". Where no list has made it, it names a
// record, whose fields are known below it: { "Row": { "of": "price" } }, or { "of": "slots", "index": 2 }
class Row : public Scope, public Numbered {
public:
    std::string of;
    Ref<CellList> list;

    void ShowFacts() override;
    Source StandsFor() const override;
    bool IsShownByList() const override { return bool(list); }

private:
    std::optional<Fact> record;
    bool isBound = false;
};

// The base of whatever has a cell for each entry of a list.
class CellList : public Shown {
public:
    std::string of;
    PrefabField cell;  // a path, or the prefab itself

    std::size_t Count();
    Row& AddCell(GameObject& parent, int index);
    const Fact* Entries() const { return entries ? &*entries : nullptr; }

private:
    std::optional<Fact> entries;
    bool isBound = false;
};

// A child for each entry.
class Rows : public CellList {
public:
    float popIn = 0;  // seconds from one new cell to the next; 0: they are simply there

    void OnEnable() override { areNew = true; }
    void ShowFacts() override;

private:
    void PopIn(GameObject& cell, std::size_t place, std::size_t count);

    std::vector<Ref<Row>> cells;
    std::size_t shown = 0;  // of them
    bool areNew = true;
};

// A panel, a page, a part of the screen with facts of its own. One within another is shown by it.
class Screen : public Scope {
public:
    virtual void Refresh() {}  // brings the facts up to date, in every frame in which it is seen

    void ShowFacts() override;
    void Animate() override;  // after all else in a frame, and before layouts

protected:
    // For facts that take a search, and for texts: works them out before they are first shown, and again after each of
    // these events and in a new language.
    //     Watch({Events::equipmentChanged}, [this] { hasBetter = EquipData::HasBetterItem(); });
    void Watch(const std::vector<std::string>& events, std::function<void()> work);

private:
    struct Work {
        std::function<void()> code;
        bool isDue = true;
    };
    std::vector<std::shared_ptr<Work>> works;
    int edition = 0;  // of the texts
};
