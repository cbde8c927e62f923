/*
 * Parses texts and compares what is written back, or the error. Valid JSON comes back without
 * spaces, with its keys in their order and even repeated. Broken characters inside strings are
 * replaced, while broken JSON gives null and a message.
 */
#include "engine/core/Json.h"

#include <gtest/gtest.h>

using engine::Json;

namespace {

std::string ErrorOf(std::string_view text) {
    std::string error;
    EXPECT_TRUE(Json::Parse(text, error).IsNull());
    return error;
}

}  // namespace

TEST(Json, WhatIsReadIsWrittenAgain) {
    // The numbers in the last case show a loss of precision: 9223372036854775807 is the largest
    // 64-bit integer, which a double would round up, and 16777217 is the first whole number that a
    // float can't hold.
    const std::pair<const char*, const char*> cases[] = {
        {" { \"a\" : [ 1 , -2.5e-1, true ] , \"b\" : {} , \"a\" : null }\n",
         R"({"a":[1,-0.25,true],"b":{},"a":null})"},
        {"\xEF\xBB\xBF[]", "[]"},
        {R"("\u00e9\ud83d\ude00\/\"\\\u0007\t")", "\"\u00e9\U0001F600/\\\"\\\\\\u0007\\t\""},
        // Invalid UTF-8 and halves of characters cost only themselves.
        {"[\"\xFF\", \"a\xE2\x82\", \"\xC0\x80z\", \"\xED\xA0\x80\"]",
         "[\"\uFFFD\",\"a\uFFFD\",\"\uFFFD\uFFFDz\",\"\uFFFD\uFFFD\uFFFD\"]"},
        {R"({"\ud83c":"\ud83cA\ude00","b":"\ud83c\n\ud83c\u0041\ud83c\ud83d\ude00"})",
         "{\"\uFFFD\":\"\uFFFDA\uFFFD\",\"b\":\"\uFFFD\\n\uFFFDA\uFFFD\U0001F600\"}"},
        {"[9223372036854775807, 0.1, 16777217, -0.0]", "[9223372036854775807,0.1,16777217,-0.0]"},
    };
    for (const auto& [text, expected] : cases) {
        std::string error;
        EXPECT_EQ(Json::Parse(text, error).ToText(), expected);
        EXPECT_EQ(error, "") << text;
    }
    // This text never went through the parser, so writing has to replace invalid bytes, too.
    EXPECT_EQ(Json("half \xE2\x82, \xFF").ToText(), "\"half \uFFFD, \uFFFD\"");
}

TEST(Json, AMistakeIsNamedWithItsPlace) {
    EXPECT_EQ(ErrorOf("{\n  \"a\": 1\n  \"b\": 2\n}"), "line 3, column 3: a comma or } is missing");
    for (const char* text :
         {"", "[1,]", "[01]", "[1.]", "[+1]", "[1e999]", "{a: 1}", "{\"a\"}", "tru", "[1] 2", "\"a", "\"\n\"",
          "\"\\x\"", "\"\\u12\"", "\"\\ud83d\\u12\"", "\"\\ud83d", "\"\xE2\x82"})
        EXPECT_EQ(ErrorOf(text).substr(0, 5), "line ") << text;
    // Recursion without a limit would use up the stack here.
    EXPECT_EQ(ErrorOf(std::string(1'000'000, '[')), "nested too deeply");
}
