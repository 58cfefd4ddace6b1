using System.Collections.Concurrent;
using System.Reflection;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// What a node can do. Steps, in this order: created, enabled (at each activation), started (once, before the first
/// frame), every frame, disabled, destroyed.
/// </summary>
public abstract class Component : Part
{
    private static readonly ConcurrentDictionary<Type, (bool OverridesUpdate, bool OverridesDraw)> overridesByType = new();
    private Node? node;
    private bool enabled = true;
    private bool created;
    private Lifetime? untilDisabled;
    private Lifetime? untilDestroyed;

    protected Component()
    {
        (OverridesUpdate, OverridesDraw) = overridesByType.GetOrAdd(GetType(), static type => (Overrides(type, nameof(OnUpdate), typeof(double)), Overrides(type, nameof(Draw), typeof(Painter), typeof(SKRect), typeof(float))));
    }

    private static bool Overrides(Type type, string method, params Type[] arguments) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, arguments)!.DeclaringType != typeof(Component);

    internal bool OverridesUpdate { get; }
    internal bool OverridesDraw { get; }
    internal bool Started { get; set; }
    internal bool FailsToDraw { get; set; }
    internal bool HasHitTestError { get; set; }

    /// <summary>Its place in the notes of the last frame.</summary>
    internal int DisplayIndex { get; set; }

    /// <summary>What it has drawn, if that is kept.</summary>
    internal CachedDisplayItem? CachedDrawing { get; set; }

    public Node Node => node ?? throw new InvalidOperationException($"This {GetType().Name} is on no node yet.");
    public Host Host => Node.Host;

    /// <summary>On, together with its node and all parents.</summary>
    public bool IsActive { get; private set; }

    /// <summary>The node is there and has not been destroyed.</summary>
    public bool IsLive => node is { IsLive: true };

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

    /// <summary>Whatever is started in it ends when the component is disabled.</summary>
    public Lifetime UntilDisabled => untilDisabled ??= IsActive
        ? new(Node)
        : throw new InvalidOperationException($"{GetType().Name} on '{Node.Path}' is disabled: nothing can start until it is disabled again.");

    /// <summary>Whatever is started in it ends with the node.</summary>
    public Lifetime UntilDestroyed => untilDestroyed ??= new(Node);

    /// <summary>Plays a sound that ends with the window, or the screen, in which this component is.</summary>
    /// <param name="name">Of the file, without its ending.</param>
    /// <param name="channel">Whose volume counts.</param>
    /// <param name="gain">Below 1 for something that another sound is to outdo.</param>
    public Voice PlaySound(string name, SoundChannel channel = SoundChannel.Effects, float gain = 1) => Host.Sounds.Play(Node, name, channel, gain);

    protected virtual void OnCreated() { }
    protected virtual void OnEnable() { }
    protected virtual void OnStart() { }
    protected virtual void OnUpdate(double seconds) { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroyed() { }

    /// <summary>
    /// Draws into the node's own box: from its top left corner, y down. It may run twice in a frame and changes nothing;
    /// whether the picture differs from the last one is found out by itself.
    /// </summary>
    protected internal virtual void Draw(Painter painter, SKRect box, float alpha) { }

    /// <summary>Whether this component wants a step of a pointer; the nearest node at or above the hit one gets it, with all of its components that want it.</summary>
    protected internal virtual bool Accepts(PointerEvent step) => false;

    protected internal virtual void OnPointer(PointerEvent step, Pointer pointer) { }

    internal void AttachTo(Node owner)
    {
        if (node != null)
        {
            throw new InvalidOperationException($"This {GetType().Name} is already on '{node.Path}'.");
        }

        node = owner;
    }

    internal void Create()
    {
        if (!created)
        {
            created = true;
            RunSafely(OnCreated);
        }
    }

    internal void Activate()
    {
        if (enabled && !IsActive && created)
        {
            IsActive = true;
            Host.HasNewComponents |= !Started;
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
        if (created)
        {
            RunSafely(OnDestroyed);
        }

        untilDestroyed?.End();
    }

    internal void RunFrame(double seconds)
    {
        if (!Started)
        {
            Started = true;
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
                Node.HostOrNull?.Report(Node, fault);
            }
        }
    }

    // An error ends only the step it happened in.
    internal void RunSafely(Action step)
    {
        Host? host = Node.HostOrNull;
        try
        {
            step();
        }
        catch (Exception fault) when (host != null)
        {
            host.Report(Node, fault);
        }
    }
}
