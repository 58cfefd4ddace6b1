using System.Numerics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Passes the events of the mouse and the touch screen to the scene.</summary>
internal sealed unsafe class WindowPointers(Input input, SDL_Window* window)
{
    private readonly Dictionary<SDL_FingerID, int> pointerIdsByFinger = [];

    public void HandleEvent(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                input.Move(ToCanvasPoint(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !input.Mouse.IsDown:
                input.Move(Pointer.Outside);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1:
                input.Press(ToCanvasPoint(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1:
                input.Release(ToCanvasPoint(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                bool isVertical = Math.Abs(e.wheel.y) >= Math.Abs(e.wheel.x); // two fingers on a touchpad never move exactly sideways
                input.TurnWheel(ToCanvasPoint(e.wheel.mouse_x, e.wheel.mouse_y), isVertical ? e.wheel.y : -e.wheel.x);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                input.Press(GetPosition(e.tfinger), GetPointerId(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                input.Move(GetPosition(e.tfinger), GetPointerId(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Release(e.tfinger, GetPosition(e.tfinger));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Release(e.tfinger, Pointer.Outside); // a touch that the system cancels, such as that of a palm, clicks nothing
                break;
        }
    }

    private void Release(SDL_TouchFingerEvent finger, Vector2 position)
    {
        input.Release(position, GetPointerId(finger));
        pointerIdsByFinger.Remove(finger.fingerID);
    }

    // Returns the number of a finger. Numbers begin at 1 and are used again when a finger has left the screen.
    private int GetPointerId(SDL_TouchFingerEvent finger)
    {
        if (!pointerIdsByFinger.TryGetValue(finger.fingerID, out int id))
        {
            id = Enumerable.Range(1, pointerIdsByFinger.Count + 1).Except(pointerIdsByFinger.Values).First();
            pointerIdsByFinger[finger.fingerID] = id;
        }

        return id;
    }

    private Vector2 GetPosition(SDL_TouchFingerEvent finger)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        return ToCanvasPoint(finger.x * width, finger.y * height);
    }

    // Converts a point of the window (from the top left, y down) to a point of the canvas (from the bottom left, y up).
    private Vector2 ToCanvasPoint(float x, float y)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint corner) = Window.FitCanvas(width, height);
        return new((x - corner.X) / scale, Host.CanvasHeight - (y - corner.Y) / scale);
    }
}
