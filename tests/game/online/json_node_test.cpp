#include "game/online/server/json_node.h"
#include "tests/test_world.h"

static_assert(std::input_iterator<JsonNode::Enumerator> && std::input_iterator<JsonNode::ValueEnumerator>);

static std::shared_ptr<JsonObject> Object() { return std::make_shared<JsonObject>(); }

TEST(JsonNode, ReadsWhateverItCan) {
    const std::string deep(100, '['), tooDeep(101, '[');
    const std::pair<std::string, const char*> cases[] = {
        {R"( { "a" : [1, 0.5, true, null, "x"] , "b": {} } )", R"({"a":[1,0.5,true,null,"x"],"b":{}})"},
        {"", R"("")"},
        {R"({"a":1)", "{}"},
        {"[1,,2]", "[1,2]"},
        {R"({"a":})", "{}"},
        {R"({"a":""})", R"({"a":""})"},
        {R"({"a":"1"})", R"({"a":"1"})"},
        {"{a:TRUE,b:nul,c:nan}", R"({"a":true,"b":"nul","c":"nan"})"},
        {"[1 2]", "[12]"},
        {"[1}", "[1]"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {"[\"two\nlines\\n\\u001f\\/\\u00e9\\ud83d\\ude00\"]", "[\"twolines\\n\\u001F/é😀\"]"},
        {"[1e20,0.00001,1700000000,-0.333333333333333333,1234567890123456]",
         "[1E+20,1E-05,1700000000,-0.333333333333333,1.23456789012346E+15]"},
        {deep + std::string(100, ']'), nullptr},
    };
    for (const auto& [text, again] : cases) EXPECT_EQ(JsonNode::Parse(text)->ToString(), again ? again : text) << text;
    for (const std::string& text : {std::string("\"open"), std::string("]"), std::string("1,"), std::string("\"\\"),
                                    std::string("\"\\u12"), std::string("\"\\u12g4\""), tooDeep})
        EXPECT_THROW(JsonNode::Parse(text), std::exception) << text;
    EXPECT_EQ((*JsonNode::Parse(R"({"":1})")->GetEnumerator()).first.size(), 36);
}

TEST(JsonNode, IndentsWhatIsNotOnASingleLine) {
    const JsonRef root = JsonNode::Parse(R"({"a":{"b":[1,2]},"c":{}})");
    root->GetByKey("a")->SetSingleLine(true);
    EXPECT_EQ(root->ToIndentedString(2), "{\n  \"a\": {\"b\":[1,2]},\n  \"c\": {\n  }\n}");
    root->SetByKey("self", root);
    EXPECT_THROW(root->ToString(), std::length_error);
    root->RemoveKey("self");
}

TEST(JsonNode, AttachesMissingEntriesWhenTheyAreWritten) {
    const auto root = Object();
    EXPECT_EQ(JsonNode::TextOf(root->GetByKey("a")), std::nullopt);
    EXPECT_EQ(JsonNode::IntOf(root->GetByKey("a")), 0);
    EXPECT_EQ(root->GetCount(), 0);
    root->GetByKey("a")->GetByKey("b")->SetByKey("c", JsonNode::FromInt(1));
    EXPECT_EQ(root->GetByKey("count")->GetInt(), 0);
    root->GetByKey("list")->Append(JsonNode::FromBool(true));
    root->GetByKey("list")->GetAt(5)->SetInt(7);
    root->SetByKey("none", {});
    const JsonRef once = root->GetByKey("once");
    once->SetInt(1), once->SetInt(2);
    EXPECT_EQ(root->ToString(), R"({"a":{"b":{"c":1}},"count":0,"list":[true,7],"none":null,"once":1})");
}

TEST(JsonNode, ConvertsWhatItHolds) {
    const auto text = [](const char* words) { return JsonNode::FromString(words); };
    const struct {
        JsonRef node;
        std::string text;
        int whole;
        std::int64_t large;
        double real;
        bool flag;
    } cases[] = {
        {text("12.5"), "12.5", 12, 0, 12.5, true},
        {text(" +1e3 "), " +1e3 ", 1000, 0, 1000, true},
        {text(" FALSE\n"), " FALSE\n", 0, 0, 0, false},
        {text("fal se"), "fal se", 0, 0, 0, true},
        {text("no"), "no", 0, 0, 0, true},
        {text(""), "", 0, 0, 0, false},
        {JsonNode::FromInt(0), "0", 0, 0, 0, true},
        {JsonNode::FromDouble(-1e12), "-1000000000000", INT32_MIN, -1'000'000'000'000, -1e12, true},
        {JsonNode::FromBool(true), "True", 0, 0, 0, true},
        {JsonNull::Shared(), "null", 0, 0, 0, false},
        {Object(), "", 0, 0, 0, false},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(each.node->GetText(), each.text);
        EXPECT_EQ(each.node->GetInt(), each.whole) << each.text;
        EXPECT_EQ(each.node->GetLong(), each.large) << each.text;
        EXPECT_EQ(each.node->GetDouble(), each.real) << each.text;
        EXPECT_EQ(each.node->GetBool(), each.flag) << each.text;
    }
    const JsonRef number = JsonNode::FromInt(5), flag = JsonNode::FromBool(true);
    number->SetText("five"), flag->SetInt(0);
    EXPECT_EQ(number->GetInt(), 5);
    EXPECT_TRUE(flag->GetBool());
}

TEST(JsonNode, IsEqualByItsContent) {
    const JsonRef text = JsonNode::FromString("a"), number = JsonNode::FromInt(1), flag = JsonNode::FromBool(true);
    EXPECT_TRUE(JsonNode::Equal(text, JsonNode::FromString("a")));
    EXPECT_TRUE(JsonNode::Equal(text, "a"));
    EXPECT_TRUE(JsonNode::Equal(number, 1.0f));
    EXPECT_TRUE(JsonNode::NotEqual(number, "1"));
    EXPECT_TRUE(JsonNode::Equal(flag, flag));
    EXPECT_TRUE(JsonNode::NotEqual(flag, JsonNode::FromBool(true)));
    EXPECT_TRUE(JsonNode::Equal(flag, true));
    const JsonRef pending = Object()->GetByKey("a");
    for (const JsonRef& one : {JsonRef(), JsonNull::Shared(), pending})
        for (const JsonRef& other : {JsonRef(), JsonNull::Shared(), pending}) EXPECT_TRUE(JsonNode::Equal(one, other));
}

TEST(JsonNode, WalksItsEntries) {
    const JsonRef root = JsonNode::Parse(R"({"a":1,"b":"two","c":3})");
    std::string keys;
    for (const std::string& key : root->Keys()) keys += key;
    const auto pairs = root->Pairs();
    for (const auto& [key, node] : pairs) keys += key + node->GetText();
    EXPECT_EQ(keys, "abca1btwoc3");
    EXPECT_EQ(JsonNode::FromInt(1)->GetEnumerator(), std::default_sentinel);
    EXPECT_THROW(for (const JsonRef& each : root->Values()) root->RemoveNode(each), std::logic_error);
    EXPECT_EQ(root->RemoveNode(JsonNode::FromString("two"))->GetText(), "two");
    EXPECT_EQ(root->ToString(), R"({"c":3})");
    EXPECT_EQ(root->GetByKey("c")->GetInt(), 3);
}
