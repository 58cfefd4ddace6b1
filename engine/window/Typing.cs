using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Letters from the keyboard, also those that an input method puts together: so most players write Vietnamese.</summary>
internal sealed unsafe class Typing(Host host, SDL_Window* window)
{
    private const string Utf8 = "UTF-8";
    private Control? field;

    /// <summary>Before SDL begins.</summary>
    public static void Prepare()
    {
        // The field itself shows the word while it is composed. In a locale without its letters X11 would hang at that.
        if (!OperatingSystem.IsLinux() || IsUtf8("") || IsUtf8("C." + Utf8))
        {
            SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        }
    }

    private static bool IsUtf8(string locale)
    {
        const int Ctype = 0, CodeSet = 14;
        return setlocale(Ctype, locale) != 0 && Marshal.PtrToStringAnsi(nl_langinfo(CodeSet)) == Utf8;
    }

    [DllImport("libc")]
    private static extern nint setlocale(int category, string locale);

    [DllImport("libc")]
    private static extern nint nl_langinfo(int item);

    /// <summary>In each frame: follows the focus.</summary>
    public void Follow()
    {
        Control? now = host.Input.Focus is { TakesText: true } focus ? focus : null;
        if (now != null)
        {
            ShowPlace(now.Node);
        }

        if (now == field)
        {
            return;
        }

        if (field != null && now != null)
        {
            SDL_ClearComposition(window); // what was unfinished stays in the field before
        }
        else if (now != null)
        {
            SDL_StartTextInput(window);
        }
        else
        {
            SDL_StopTextInput(window);
        }

        field = now;
    }

    // The input method's list of letters opens beside the field.
    private void ShowPlace(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(Vector2.Zero);
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint at) = Window.Fit(width, height);
        SDL_Rect area = new()
        {
            x = (int)(at.X + corner.X * scale),
            y = (int)(at.Y + (Host.CanvasHeight - corner.Y) * scale),
            w = (int)(node.Width * scale),
            h = (int)(node.Height * scale),
        };
        SDL_SetTextInputArea(window, &area, 0);
    }
}
