/*
 * Builds a loop out of macros that can't call themselves: ENGINE_EACH_1 to ENGINE_EACH_8 handle
 * eight entries in one scan, and the nested ENGINE_EXPAND macros make the preprocessor scan the
 * rest again.
 */
#pragma once
// ENGINE_FOR_EACH(F, context, a, b, c) gives F(context, a) F(context, b) F(context, c), for up to 512 entries.

#define ENGINE_PARENS ()
// 4 * 4 * 4 = 64 innermost scans of eight entries make 512.
#define ENGINE_EXPAND(...) ENGINE_EXPAND_3(ENGINE_EXPAND_3(ENGINE_EXPAND_3(ENGINE_EXPAND_3(__VA_ARGS__))))
#define ENGINE_EXPAND_3(...) ENGINE_EXPAND_2(ENGINE_EXPAND_2(ENGINE_EXPAND_2(ENGINE_EXPAND_2(__VA_ARGS__))))
#define ENGINE_EXPAND_2(...) ENGINE_EXPAND_1(ENGINE_EXPAND_1(ENGINE_EXPAND_1(ENGINE_EXPAND_1(__VA_ARGS__))))
#define ENGINE_EXPAND_1(...) __VA_ARGS__

#define ENGINE_FOR_EACH(F, c, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH_1(F, c, __VA_ARGS__)))
#define ENGINE_EACH_1(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_2(F, c, __VA_ARGS__))
#define ENGINE_EACH_2(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_3(F, c, __VA_ARGS__))
#define ENGINE_EACH_3(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_4(F, c, __VA_ARGS__))
#define ENGINE_EACH_4(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_5(F, c, __VA_ARGS__))
#define ENGINE_EACH_5(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_6(F, c, __VA_ARGS__))
#define ENGINE_EACH_6(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_7(F, c, __VA_ARGS__))
#define ENGINE_EACH_7(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_8(F, c, __VA_ARGS__))
// ENGINE_PARENS keeps ENGINE_EACH_AGAIN from being called in this scan. The next one turns it into
// ENGINE_EACH_1, which takes the last two of ten entries.
#define ENGINE_EACH_8(F, c, x, ...) F(c, x) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(F, c, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_1
