using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Text from the keyboard, including words that an input method composes. Most players type Vietnamese this way.</summary>
internal sealed unsafe class KeyboardTextInput(Host host, SDL_Window* window)
{
    private readonly List<(Key Key, KeyModifiers Modifiers)> delayedKeys = [];
    private Control? lastFocusedControl;
    private string composition = "", ignoredText = "";

    // True after a composition has ended, until its text has arrived. On macOS, the key that ended the composition arrives in between.
    private bool hasCompositionEnded;

    /// <summary>Must be called before SDL is initialised.</summary>
    public static void ConfigureInputMethod()
    {
        // With the hint below, the game's text field itself shows a word while it is being composed. Without a UTF-8 locale, this would
        // crash the program in the X11 library, so the hint is only set with such a locale.
        if (OperatingSystem.IsLinux() && !ApplyLocaleAndCheckUtf8())
        {
            SDL_setenv_unsafe("LC_ALL"u8, "C.UTF-8"u8, 1);
        }

        if (!OperatingSystem.IsLinux() || ApplyLocaleAndCheckUtf8())
        {
            SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        }
    }

    // Applies the locale of the environment, and returns whether it uses UTF-8.
    private static bool ApplyLocaleAndCheckUtf8()
    {
        const int Ctype = 0, CodeSet = 14;
        return setlocale(Ctype, "") != 0 && Marshal.PtrToStringAnsi(nl_langinfo(CodeSet)) == "UTF-8";
    }

    [DllImport("libc")]
    private static extern nint setlocale(int category, string locale);

    [DllImport("libc")]
    private static extern nint nl_langinfo(int item);

    /// <summary>Shows the text that an input method is still composing. An empty text ends the composition.</summary>
    public void SetComposition(string text)
    {
        hasCompositionEnded = composition.Length > 0 && text.Length == 0 && OperatingSystem.IsMacOS();
        composition = text;
        ignoredText = text.Length > 0 ? "" : ignoredText;
        host.Input.SetComposition(text);
    }

    public void TypeText(string text)
    {
        if (text != ignoredText)
        {
            host.Input.TypeText(text);
        }

        ignoredText = "";
    }

    /// <summary>
    /// Handles a key. Keys that end a composition, such as Enter, can arrive before the composed text, so they are delayed.
    /// </summary>
    public void PressKey(Key key, KeyModifiers modifiers)
    {
        ignoredText = ""; // the ignored text would have arrived before this key, so the same text after the key is new input
        if (hasCompositionEnded && key == Key.Backspace)
        {
            return; // this key has already deleted the only character of the composition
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

    /// <summary>Must be called when all waiting events have been read.</summary>
    public void PressDelayedKeys()
    {
        delayedKeys.ForEach(pressed => host.Input.PressKey(pressed.Key, pressed.Modifiers));
        delayedKeys.Clear();
        hasCompositionEnded = false;
    }

    /// <summary>Called when the player switches to another program. A word that is being composed stays as it is shown.</summary>
    public void OnWindowFocusLost()
    {
        host.Input.CommitComposition();
        if (composition.Length > 0)
        {
            EndComposition();
        }
    }

    // The text field has already accepted the composed text. The input method sends this text later, and it must not be typed twice.
    private void EndComposition()
    {
        (ignoredText, composition) = (composition, "");
        SDL_StopTextInput(window);
    }

    /// <summary>Must be called in each frame. Turns text input on and off when the keyboard focus changes.</summary>
    public void HandleFocusChange()
    {
        Control? focus = host.Input.Focus;
        Control? textReceiver = host.Input.TextReceiver;
        if (textReceiver != null)
        {
            SetInputArea(textReceiver.Node);
        }

        // A composition ends when the focus changes or the player stops typing, unless the focused field has begun a new composition.
        bool isCompositionOver = composition.Length > 0
            && (focus != lastFocusedControl || !host.Input.IsTyping)
            && focus is not TextField { IsComposing: true };
        if (isCompositionOver)
        {
            EndComposition();
        }
        else if (textReceiver == null && SDL_TextInputActive(window))
        {
            SDL_StopTextInput(window);
        }

        if (textReceiver != null && !SDL_TextInputActive(window))
        {
            SDL_StartTextInput(window);
        }

        lastFocusedControl = focus;
    }

    // Tells the input method where the text field is, so that its list of suggestions opens next to the field.
    private void SetInputArea(Node node)
    {
        Vector2 corner = node.ToCanvasPoint(Vector2.Zero);
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint canvasCorner) = Window.FitCanvas(width, height);
        SDL_Rect area = new()
        {
            x = (int)(canvasCorner.X + corner.X * scale),
            y = (int)(canvasCorner.Y + (Host.CanvasHeight - corner.Y) * scale),
            w = (int)(node.Width * scale),
            h = (int)(node.Height * scale),
        };
        SDL_SetTextInputArea(window, &area, 0);
    }
}
