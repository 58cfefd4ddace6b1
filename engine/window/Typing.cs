using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Letters from the keyboard, also those that an input method puts together: so most players write Vietnamese.</summary>
internal sealed unsafe class Typing(Host host, SDL_Window* window)
{
    private readonly List<(Key Key, KeyModifiers With)> late = [];
    private Control? field;
    private string composed = "", left = "";

    // On macOS the key that ends a word comes between its end and the word itself.
    private bool hasEnded;

    /// <summary>Before SDL begins.</summary>
    public static void Prepare()
    {
        // The field itself shows the word while it is composed. Where the locale does not know its letters, X11 ends in that.
        if (OperatingSystem.IsLinux() && !HasUtf8())
        {
            SDL_setenv_unsafe("LC_ALL"u8, "C.UTF-8"u8, 1);
        }

        if (!OperatingSystem.IsLinux() || HasUtf8())
        {
            SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        }
    }

    // Sets the locale of the environment, and looks at its letters.
    private static bool HasUtf8()
    {
        const int Ctype = 0, CodeSet = 14;
        return setlocale(Ctype, "") != 0 && Marshal.PtrToStringAnsi(nl_langinfo(CodeSet)) == "UTF-8";
    }

    [DllImport("libc")]
    private static extern nint setlocale(int category, string locale);

    [DllImport("libc")]
    private static extern nint nl_langinfo(int item);

    /// <summary>Letters that are still being put together; empty when done.</summary>
    public void Compose(string letters)
    {
        hasEnded = composed.Length > 0 && letters.Length == 0 && OperatingSystem.IsMacOS();
        composed = letters;
        left = letters.Length > 0 ? "" : left;
        host.Input.Compose(letters);
    }

    public void Type(string text)
    {
        if (text != left)
        {
            host.Input.Type(text);
        }

        left = "";
    }

    /// <summary>On Linux a key that ends a word, such as Enter, comes before the word.</summary>
    public void PressKey(Key key, KeyModifiers with)
    {
        left = ""; // it never came, and would swallow what he types now
        if (hasEnded && key == Key.Backspace)
        {
            return; // it has taken the word's only letter
        }

        if (late.Count > 0 || hasEnded || composed.Length > 0 && OperatingSystem.IsLinux())
        {
            late.Add((key, with));
        }
        else
        {
            host.Input.PressKey(key, with);
        }
    }

    /// <summary>When all that has happened is read.</summary>
    public void PressLateKeys()
    {
        late.ForEach(pressed => host.Input.PressKey(pressed.Key, pressed.With));
        late.Clear();
        hasEnded = false;
    }

    /// <summary>He goes to another program: the word stands as it is seen.</summary>
    public void Leave()
    {
        host.Input.EndWord();
        if (composed.Length > 0)
        {
            BeginAnew();
        }
    }

    // What has heard the word has kept it, and the input method still sends it.
    private void BeginAnew()
    {
        (left, composed) = (composed, "");
        SDL_StopTextInput(window);
    }

    /// <summary>In each frame: follows the focus.</summary>
    public void Follow()
    {
        Control? now = host.Input.Focus, listener = host.Input.Listener;
        if (listener != null)
        {
            ShowPlace(listener.Node);
        }

        // Once the keys have moved or the mouse is pressed, unless the field that has them now puts a word together itself.
        bool isOver = composed.Length > 0 && (now != field || !host.Input.IsTyping) && now is not TextField { IsComposing: true };
        if (isOver)
        {
            BeginAnew();
        }
        else if (listener == null && SDL_TextInputActive(window))
        {
            SDL_StopTextInput(window);
        }

        if (listener != null && !SDL_TextInputActive(window))
        {
            SDL_StartTextInput(window);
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
