#pragma once

// FOR_EACH(MACRO, fixed, a, b, c) expands to MACRO(fixed, a) MACRO(fixed, b) MACRO(fixed, c). Works for up to
// 250 names.
#define FOR_EACH(macro, fixed, ...) __VA_OPT__(FOR_EACH_EXPAND(FOR_EACH_STEP(macro, fixed, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, fixed, first, ...) \
    macro(fixed, first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENS(macro, fixed, __VA_ARGS__))
#define FOR_EACH_PARENS ()
#define FOR_EACH_AGAIN() FOR_EACH_STEP

#define FOR_EACH_EXPAND(...) \
    FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(__VA_ARGS__))))
#define FOR_EACH_EXPAND3(...) \
    FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(__VA_ARGS__))))
#define FOR_EACH_EXPAND2(...) \
    FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(__VA_ARGS__))))
#define FOR_EACH_EXPAND1(...) \
    FOR_EACH_EXPAND0(FOR_EACH_EXPAND0(FOR_EACH_EXPAND0(FOR_EACH_EXPAND0(__VA_ARGS__))))
#define FOR_EACH_EXPAND0(...) __VA_ARGS__
