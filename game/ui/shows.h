#pragma once

#include "engine/scene/wired_event.h"

// Prefabs show by themselves what the screen above them knows. A screen keeps its facts in plain fields; whoever shows one
// names it:
//     "Price": { "Text": { "size": 30 }, "Shows": { "text": "shop_price", "with": ["price"], "when": "price" } }
// A name is looked for in the row of a list first, then in the views above.

// A panel or screen.
class Screen : public Component {
public:
    virtual void Refresh() {}  // brings the facts up to date; every frame

    void Update() override;
};

// A key of assets/texts. One that is not there is bad data.
struct TextKey {
    std::string key;
};
void Read(const Value& from, TextKey& to, const Place& at);

class Shows : public Component {
public:
    TextKey text;                   // its {} take the values of `with`; none: the first of them as it is
    std::vector<std::string> with;  // names of facts
    std::string picture;            // the same, for the Image,
    std::string color;              // for whatever is drawn here,
    std::string share;              // and for the Slider or the filled Image: 0 to 1
    std::string when;               // seen only while this is neither 0, false nor empty; "!sold": only while it is

    void Refresh();
};

// A child for each entry of a list. Its cells show the fields of their entry, and "index".
class Rows : public Component {
public:
    std::string of;      // name of the list
    std::string cell;    // prefab
    WiredCall onChoose;  // gets the index of the cell whose button was pressed

    void Refresh();
};

// What a cell stands for.
class Row : public Component {
public:
    Value::Map facts;
};
