using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting;

/// <summary>Loads the script library, once, at an address with room for its compiled code.</summary>
static unsafe partial class LuaLibrary
{
    const int Now = 2;
    const int Global = 0x100; // native modules look for the library's functions among the global symbols
    const int Reserve = 0x4022; // private, anonymous, no swap space
    static readonly nint Giga = 1 << 30;
    static readonly nint Hole = 16 << 20;
    static nint library;

    /// <summary>
    /// Registers the resolver that loads the script library at its first call. This is a module initialiser, because the JIT compiler may
    /// resolve a native function before any static constructor has run.
    /// </summary>
#pragma warning disable CA2255                  // no class initialiser runs early enough
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Announce() =>
        NativeLibrary.SetDllImportResolver(typeof(Lua).Assembly, static (name, _, _) => name == "luajit" ? LoadOnce() : 0);

    static nint LoadOnce()
    {
        if (library == 0)
            library = Load();
        return library;
    }

    static nint Load()
    {
        nint loaded = OperatingSystem.IsLinux()
            ? LoadWithRoom("libluajit-5.1.so.2")
            : NativeLibrary.Load(OperatingSystem.IsWindows() ? "lua51" : "libluajit-5.1.2.dylib");
        return loaded != 0
            ? loaded
            : throw new DllNotFoundException("The script library libluajit-5.1.so.2 is missing (package libluajit-5.1-2).");
    }

    /// <summary>Returns the address of a function in a native module; the module stays loaded.</summary>
    public static nint Symbol(string file, string name)
    {
        nint module = OperatingSystem.IsLinux() ? dlopen(file, Now | Global) : NativeLibrary.Load(file);
        if (module == 0)
            throw new DllNotFoundException($"The script module {file} is missing.");
        return NativeLibrary.GetExport(module, name);
    }

    /// <summary>
    /// Loads the library with free addresses around it. Compiled script code must lie within 1 GB of the library, but the runtime reserves
    /// nearly all addresses around the place where a library lands by itself; without room every hot loop runs a thousand times slower. So:
    /// find 4 free GB, open a hole in their middle, fill every higher hole for a moment (the system takes the highest one that fits), load,
    /// and give everything back.
    /// </summary>
    static nint LoadWithRoom(string file)
    {
        nint room = mmap(0, 4 * Giga, 0, Reserve, -1, 0);
        if (room == -1)
            return dlopen(file, Now | Global);
        munmap(room + 2 * Giga, Hole);
        var fillers = FillHolesAbove(room + 4 * Giga);
        nint module = dlopen(file, Now | Global);
        foreach (var (at, size) in fillers)
            munmap(at, size);
        munmap(room, 2 * Giga);
        munmap(room + 2 * Giga + Hole, 2 * Giga - Hole);
        return module;
    }

    static List<(nint at, nint size)> FillHolesAbove(nint border)
    {
        var fillers = new List<(nint, nint)>();
        foreach (nint size in new nint[] { Giga, 64 << 20, 4 << 20, 256 << 10 })
            for (nint at; (at = mmap(0, size, 0, Reserve, -1, 0)) != -1; fillers.Add((at, size)))
                if (at < border)
                {
                    munmap(at, size);
                    break;
                }
        return fillers;
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint dlopen(string file, int flags);

    [LibraryImport("libc")]
    private static partial nint mmap(nint at, nint size, int protection, int flags, int file, nint offset);

    [LibraryImport("libc")]
    private static partial int munmap(nint at, nint size);
}
