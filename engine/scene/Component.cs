using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Adds behaviour or drawing to a node. The callbacks run in this order: <see cref="OnCreated"/>, <see cref="OnEnable"/> (at
/// each activation), <see cref="OnStart"/> (once, before the first update), <see cref="OnUpdate"/> (in each frame),
/// <see cref="OnDisable"/>, <see cref="OnDestroyed"/>.
/// </summary>
public abstract class Component : NodeOrComponent
{
    private static readonly ConcurrentDictionary<Type, (bool OverridesUpdate, bool OverridesDraw)> overridesByType = new();
    private Node? node;
    private bool enabled = true;
    private bool isCreated;
    private bool hasDrawError;
    private Lifetime? untilDisabled;
    private Lifetime? untilDestroyed;

    protected Component()
    {
        (OverridesUpdate, OverridesDraw) = overridesByType.GetOrAdd(GetType(), static type => (
            Overrides(type, nameof(OnUpdate), typeof(double)),
            Overrides(type, nameof(Draw), typeof(Painter), typeof(SKRect), typeof(float))));
    }

    private static bool Overrides(Type type, string method, params Type[] arguments)
    {
        const BindingFlags AnyVisibility = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public;
        return type.GetMethod(method, AnyVisibility, arguments)!.DeclaringType != typeof(Component);
    }

    internal bool OverridesUpdate { get; }
    internal bool OverridesDraw { get; }
    internal bool HasStarted { get; private set; }
    internal bool HasHitTestError { get; set; }

    /// <summary>The index of this component's item in the display list of the last frame.</summary>
    internal int DisplayItemIndex { get; set; }

    /// <summary>The stored pixels of this component's drawing; null if they are not cached.</summary>
    internal CachedDisplayItem? CachedDrawing { get; set; }

    public Node Node => node ?? throw new InvalidOperationException($"This {GetType().Name} has not been added to a node yet.");
    public Host Host => Node.Host;

    /// <summary>Whether this component is enabled and its node and all ancestors are active.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Whether this component is on a node that is part of a scene and has not been destroyed.</summary>
    public bool IsInScene => node is { IsInScene: true };

    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (node is { ActiveInTree: true })
            {
                if (value)
                {
                    Activate();
                }
                else
                {
                    Deactivate();
                }
            }
        }
    }

    /// <summary>Owns routines, subscriptions and other items, and ends them when this component is disabled.</summary>
    public Lifetime UntilDisabled => untilDisabled ??= IsActive
        ? new(Node)
        : throw new InvalidOperationException($"The {GetType().Name} on '{Node.Path}' is disabled, so UntilDisabled cannot be used.");

    /// <summary>Owns routines, subscriptions and other items, and ends them when the node is destroyed.</summary>
    public Lifetime UntilDestroyed => untilDestroyed ??= new(Node);

    /// <summary>Plays a sound. It stops when the window or screen that contains this component closes.</summary>
    /// <param name="name">The file name without its extension.</param>
    /// <param name="channel">The channel whose volume applies.</param>
    /// <param name="gain">The volume factor. If it is below 1, the sound does not lower the music or stop other sounds.</param>
    public Voice PlaySound(string name, SoundChannel channel = SoundChannel.Effects, float gain = 1) =>
        Host.Sounds.Play(Node, name, channel, gain);

    protected virtual void OnCreated() { }
    protected virtual void OnEnable() { }
    protected virtual void OnStart() { }
    protected virtual void OnUpdate(double seconds) { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroyed() { }

    /// <summary>
    /// Draws this component. The origin is the node's top left corner, with y pointing down. This method must not change any
    /// state, because it can run twice in a frame. The renderer detects whether the drawing has changed.
    /// </summary>
    protected internal virtual void Draw(Painter painter, SKRect box, float alpha) { }

    /// <summary>
    /// Whether this component handles the given pointer event. The event goes to the node under the pointer or, if no component of
    /// that node handles it, to the nearest ancestor with such a component. Enter and Leave go to the node and all its ancestors.
    /// </summary>
    protected internal virtual bool Accepts(PointerEvent pointerEvent) => false;

    protected internal virtual void OnPointer(PointerEvent pointerEvent, Pointer pointer) { }

    /// <summary>
    /// Returns how much of a pointer's movement counts towards a drag of this component. While this is less than
    /// <see cref="Input.DragThreshold"/>, the press can still become a click.
    /// </summary>
    /// <param name="movement">The movement since the press, on the canvas.</param>
    protected internal virtual float GetDragDistance(Vector2 movement) => movement.Length();

    internal void AttachTo(Node owner)
    {
        if (node != null)
        {
            throw new InvalidOperationException($"This {GetType().Name} has already been added to '{node.Path}'.");
        }

        node = owner;
    }

    internal void CallOnCreated()
    {
        if (!isCreated)
        {
            isCreated = true;
            RunSafely(OnCreated);
        }
    }

    internal void Activate()
    {
        if (enabled && !IsActive && isCreated)
        {
            IsActive = true;
            Host.HasNewComponents |= !HasStarted;
            RunSafely(OnEnable);
        }
    }

    internal void Deactivate()
    {
        if (IsActive)
        {
            RunSafely(OnDisable);
            IsActive = false;
            untilDisabled?.End();
            untilDisabled = null;
        }
    }

    internal void Destroy()
    {
        if (isCreated)
        {
            RunSafely(OnDestroyed);
        }

        untilDestroyed?.End();
    }

    internal void RunFrame(double seconds)
    {
        if (!HasStarted)
        {
            HasStarted = true;
            RunSafely(OnStart);
        }

        if (OverridesUpdate && IsActive)
        {
            try
            {
                OnUpdate(seconds);
            }
            catch (Exception fault)
            {
                Node.HostOrNull?.ReportError(Node, fault);
            }
        }
    }

    /// <summary>Draws this component. If that fails, returns false. The error is logged only once, and not in every frame.</summary>
    internal bool TryDraw(Painter painter, SKRect box, float alpha)
    {
        try
        {
            Draw(painter, box, alpha);
            return true;
        }
        catch (Exception fault)
        {
            if (!hasDrawError)
            {
                hasDrawError = true;
                Host.ReportError(Node, fault);
            }

            return false;
        }
    }

    // Runs an action. An exception is logged, so that the caller can continue.
    internal void RunSafely(Action action)
    {
        Host? host = Node.HostOrNull;
        try
        {
            action();
        }
        catch (Exception fault) when (host != null)
        {
            host.ReportError(Node, fault);
        }
    }
}
