/*
 * Declares a static class without members, so it runs nothing.
 */
namespace Engine.Generator;

internal static class Placeholder;
