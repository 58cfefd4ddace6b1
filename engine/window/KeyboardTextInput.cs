using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Letters from the keyboard, also those that an input method puts together: so most players write Vietnamese.</summary>
internal sealed unsafe class KeyboardTextInput(Host host, SDL_Window* window)
{
    private readonly List<(Key Key, KeyModifiers Modifiers)> delayedKeys = [];
    private Control? lastFocusedControl;
    private string composition = "", ignoredText = "";

    // On macOS the key that ends a word comes between its end and the word itself.
    private bool hasCompositionEnded;

    /// <summary>Before SDL begins.</summary>
    public static void ConfigureInputMethod()
    {
        // The field itself shows the word while it is composed. Where the locale does not know its letters, X11 ends in that.
        if (OperatingSystem.IsLinux() && !ApplyLocaleAndCheckUtf8())
        {
            SDL_setenv_unsafe("LC_ALL"u8, "C.UTF-8"u8, 1);
        }

        if (!OperatingSystem.IsLinux() || ApplyLocaleAndCheckUtf8())
        {
            SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        }
    }

    // Sets the locale of the environment, and looks at its letters.
    private static bool ApplyLocaleAndCheckUtf8()
    {
        const int Ctype = 0, CodeSet = 14;
        return setlocale(Ctype, "") != 0 && Marshal.PtrToStringAnsi(nl_langinfo(CodeSet)) == "UTF-8";
    }

    [DllImport("libc")]
    private static extern nint setlocale(int category, string locale);

    [DllImport("libc")]
    private static extern nint nl_langinfo(int item);

    /// <summary>Letters that are still being put together; empty when done.</summary>
    public void SetComposition(string text)
    {
        hasCompositionEnded = composition.Length > 0 && text.Length == 0 && OperatingSystem.IsMacOS();
        composition = text;
        ignoredText = text.Length > 0 ? "" : ignoredText;
        host.Input.Compose(text);
    }

    public void TypeText(string text)
    {
        if (text != ignoredText)
        {
            host.Input.Type(text);
        }

        ignoredText = "";
    }

    /// <summary>On Linux a key that ends a word, such as Enter, comes before the word.</summary>
    public void PressKey(Key key, KeyModifiers modifiers)
    {
        ignoredText = ""; // it never came, and would swallow what he types now
        if (hasCompositionEnded && key == Key.Backspace)
        {
            return; // it has taken the word's only letter
        }

        if (delayedKeys.Count > 0 || hasCompositionEnded || composition.Length > 0 && OperatingSystem.IsLinux())
        {
            delayedKeys.Add((key, modifiers));
        }
        else
        {
            host.Input.PressKey(key, modifiers);
        }
    }

    /// <summary>When all that has happened is read.</summary>
    public void PressDelayedKeys()
    {
        delayedKeys.ForEach(pressed => host.Input.PressKey(pressed.Key, pressed.Modifiers));
        delayedKeys.Clear();
        hasCompositionEnded = false;
    }

    /// <summary>He goes to another program: the word stands as it is seen.</summary>
    public void OnWindowFocusLost()
    {
        host.Input.CommitComposition();
        if (composition.Length > 0)
        {
            EndComposition();
        }
    }

    // What has heard the word has kept it, and the input method still sends it.
    private void EndComposition()
    {
        (ignoredText, composition) = (composition, "");
        SDL_StopTextInput(window);
    }

    /// <summary>In each frame: follows the focus.</summary>
    public void FollowFocus()
    {
        Control? now = host.Input.Focus, listener = host.Input.TextReceiver;
        if (listener != null)
        {
            SetInputArea(listener.Node);
        }

        // Once the keys have moved or the mouse is pressed, unless the field that has them now puts a word together itself.
        bool isOver = composition.Length > 0 && (now != lastFocusedControl || !host.Input.IsTyping) && now is not TextField { IsComposing: true };
        if (isOver)
        {
            EndComposition();
        }
        else if (listener == null && SDL_TextInputActive(window))
        {
            SDL_StopTextInput(window);
        }

        if (listener != null && !SDL_TextInputActive(window))
        {
            SDL_StartTextInput(window);
        }

        lastFocusedControl = now;
    }

    // The input method's list of letters opens beside the field.
    private void SetInputArea(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(Vector2.Zero);
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint at) = Window.FitCanvas(width, height);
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
