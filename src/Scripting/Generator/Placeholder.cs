/*
 * Declares an empty static class without state or behaviour.
 */
namespace Scripting.Generator;

internal static class Placeholder;
