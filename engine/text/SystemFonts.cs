using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The computer's own fonts, for letters that the game's font lacks: emoji, arrows, other scripts.</summary>
internal sealed unsafe partial class SystemFonts
{
    private readonly Lock gate = new();
    private readonly Dictionary<int, SKTypeface?> known = [];
    private readonly List<SKTypeface> faces = [];
    private List<nint>? installed;

    /// <summary>None where no font has the letter.</summary>
    public SKTypeface? With(int letter)
    {
        lock (gate)
        {
            if (!known.TryGetValue(letter, out SKTypeface? face))
            {
                face = faces.Find(other => Has(other, letter)) ?? Open(letter);
                known[letter] = face;
                if (face != null && !faces.Contains(face))
                {
                    faces.Add(face);
                }
            }

            return face;
        }
    }

    private static bool Has(SKTypeface face, int letter)
    {
        using SKFont font = new(face);
        return font.ContainsGlyph(letter);
    }

    private SKTypeface? Open(int letter)
    {
        // On Linux the drawing library comes without a list of fonts, so that it needs nothing installed.
        return OperatingSystem.IsLinux() ? OpenListed(letter) : SKFontManager.Default.MatchCharacter(letter);
    }

    private SKTypeface? OpenListed(int letter)
    {
        try
        {
            installed ??= List();
            foreach (nint font in installed)
            {
                if (FcPatternGetCharSet(font, "charset", 0, out nint letters) == 0 && FcCharSetHasChar(letters, (uint)letter) != 0
                    && FcPatternGetString(font, "file", 0, out nint file) == 0 && FcPatternGetInteger(font, "index", 0, out int index) == 0)
                {
                    return SKTypeface.FromFile(Marshal.PtrToStringUTF8(file), index & 0xFFFF);
                }
            }
        }
        catch (Exception fault) when (fault is DllNotFoundException or EntryPointNotFoundException)
        {
            installed = [];
        }

        return null;
    }

    // In the order of the computer's settings, without those that add no letters. Kept for good, as the faces are.
    private static List<nint> List()
    {
        nint pattern = FcNameParse("sans-serif:bold");
        FcConfigSubstitute(0, pattern, 0);
        FcDefaultSubstitute(pattern);
        FontSet* set = FcFontSort(0, pattern, 1, 0, out _);
        return set == null ? [] : [.. new ReadOnlySpan<nint>(set->Fonts, set->Count)];
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct FontSet
    {
        public int Count;
        public int Room;
        public nint* Fonts;
    }

    private const string Library = "libfontconfig.so.1";

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FcNameParse(string name);

    [LibraryImport(Library)]
    private static partial int FcConfigSubstitute(nint config, nint pattern, int kind);

    [LibraryImport(Library)]
    private static partial void FcDefaultSubstitute(nint pattern);

    [LibraryImport(Library)]
    private static partial FontSet* FcFontSort(nint config, nint pattern, int trim, nint letters, out int result);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetCharSet(nint pattern, string name, int at, out nint letters);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetString(nint pattern, string name, int at, out nint text);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetInteger(nint pattern, string name, int at, out int number);

    [LibraryImport(Library)]
    private static partial int FcCharSetHasChar(nint letters, uint letter);
}
