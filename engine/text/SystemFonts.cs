/*
 * Finds a typeface that can draw a given code point and remembers the answer. FindTypeface first
 * looks in its cache, then among the typefaces already loaded, and only then asks the system:
 * through fontconfig on Linux, through SkiaSharp's font manager elsewhere. The caches and the
 * Linux font list are filled on demand, and one lock guards them all, so LoadTypeface and the
 * methods below it must run while FindTypeface holds it.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The fonts installed on the computer, for characters that the game's font lacks, such as emoji and arrows.</summary>
internal sealed unsafe partial class SystemFonts
{
    private readonly Lock typefaceLock = new();
    /// <summary>
    /// A null value records that the search found nothing, so it is not repeated.
    /// </summary>
    private readonly Dictionary<int, SKTypeface?> typefacesByCodePoint = [];
    /// <summary>
    /// Callers receive these shared instances and must not dispose them, because later lookups
    /// return them again.
    /// </summary>
    private readonly List<SKTypeface> typefaces = [];
    /// <summary>
    /// Null until the first search on Linux; empty if fontconfig cannot be used.
    /// </summary>
    private List<nint>? installedFonts;

    /// <summary>Returns null if no font has the character.</summary>
    public SKTypeface? FindTypeface(int codePoint)
    {
        lock (typefaceLock)
        {
            if (!typefacesByCodePoint.TryGetValue(codePoint, out SKTypeface? face))
            {
                // Trying loaded typefaces first avoids a system search and keeps the number of
                // different fonts small.
                face = typefaces.Find(other => HasGlyph(other, codePoint)) ?? LoadTypeface(codePoint);
                typefacesByCodePoint[codePoint] = face;
                if (face != null && !typefaces.Contains(face))
                {
                    typefaces.Add(face);
                }
            }

            return face;
        }
    }

    private static bool HasGlyph(SKTypeface face, int codePoint)
    {
        using SKFont font = new(face);
        return font.ContainsGlyph(codePoint);
    }

    private SKTypeface? LoadTypeface(int codePoint)
    {
        // The SkiaSharp package for Linux needs no other library, but it cannot search the installed fonts.
        return OperatingSystem.IsLinux() ? LoadTypefaceOnLinux(codePoint) : SKFontManager.Default.MatchCharacter(codePoint);
    }

    private SKTypeface? LoadTypefaceOnLinux(int codePoint)
    {
        try
        {
            installedFonts ??= ListInstalledFonts();
            foreach (nint font in installedFonts)
            {
                // The conventions differ: the FcPatternGet functions return 0 for success, whereas
                // FcCharSetHasChar returns 0 for a missing character.
                if (FcPatternGetCharSet(font, "charset", 0, out nint charSet) == 0 && FcCharSetHasChar(charSet, (uint)codePoint) != 0
                    && FcPatternGetString(font, "file", 0, out nint file) == 0 && FcPatternGetInteger(font, "index", 0, out int index) == 0)
                {
                    // The low 16 bits are the position of the face in the file; fontconfig can put
                    // a variable font's named instance in the high bits. 0x00020001 thus gives
                    // face 1.
                    return SKTypeface.FromFile(Marshal.PtrToStringUTF8(file), index & 0xFFFF);
                }
            }
        }
        catch (Exception fault) when (fault is DllNotFoundException or EntryPointNotFoundException)
        {
            // The empty list stops later searches from calling the library again.
            installedFonts = [];
        }

        return null;
    }

    // Returns the fonts in the system's order of preference. A font is left out if the fonts before it already have all its characters.
    // The list is never freed, because it is used until the program ends.
    private static List<nint> ListInstalledFonts()
    {
        nint pattern = FcNameParse("sans-serif:bold");
        // Both substitutions must come before FcFontSort, which expects a pattern completed with
        // the user's configuration and the defaults. The 0 for the configuration selects the
        // current one.
        FcConfigSubstitute(0, pattern, 0);
        FcDefaultSubstitute(pattern);
        FontSet* set = FcFontSort(0, pattern, 1, 0, out _);
        // Copies only the pointers, so the patterns they point to must stay alive.
        return set == null ? [] : [.. new ReadOnlySpan<nint>(set->Fonts, set->Count)];
    }

    /// <summary>
    /// Mirrors fontconfig's own structure, so the order and types of the fields must not change.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct FontSet
    {
        public int Count;
        public int Capacity;
        public nint* Fonts;
    }

    /// <summary>
    /// Imports are bound at their first call, so other systems do not look for this library.
    /// </summary>
    private const string FontconfigLibrary = "libfontconfig.so.1";

    [LibraryImport(FontconfigLibrary, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FcNameParse(string name);

    [LibraryImport(FontconfigLibrary)]
    private static partial int FcConfigSubstitute(nint config, nint pattern, int kind);

    [LibraryImport(FontconfigLibrary)]
    private static partial void FcDefaultSubstitute(nint pattern);

    [LibraryImport(FontconfigLibrary)]
    private static partial FontSet* FcFontSort(nint config, nint pattern, int trim, nint charSets, out int result);

    [LibraryImport(FontconfigLibrary, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetCharSet(nint pattern, string name, int index, out nint charSet);

    /// <summary>
    /// The text is a raw pointer because it belongs to the pattern; with an out string, the
    /// marshaller would free it.
    /// </summary>
    [LibraryImport(FontconfigLibrary, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetString(nint pattern, string name, int index, out nint text);

    [LibraryImport(FontconfigLibrary, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetInteger(nint pattern, string name, int index, out int number);

    [LibraryImport(FontconfigLibrary)]
    private static partial int FcCharSetHasChar(nint charSet, uint codePoint);
}
