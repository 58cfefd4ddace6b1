namespace Korval.Engine;

/// <summary>Loads scenes by name. A scene is the node of one screen. It replaces the current scene at the end of the frame.</summary>
public sealed class SceneManager(Host host)
{
    private readonly OrderedDictionary<string, Func<Node>> sceneFactories = [];
    private string? requestedName;

    public string CurrentName { get; private set; } = "";

    /// <summary>The root node of the current screen. It is destroyed when another screen is loaded.</summary>
    public Node? Current { get; private set; }

    /// <summary>
    /// Raised with the name of the current screen just before it is destroyed, while a screenshot of it is still possible.
    /// </summary>
    public Signal<string> Leaving { get; } = new();
    public Signal<string> Loaded { get; } = new();

    public void Add(string name, Func<Node> createScene) => sceneFactories[name] = createScene;
    public bool Has(string name) => sceneFactories.ContainsKey(name);
    public IEnumerable<string> Names => sceneFactories.Keys;

    /// <summary>Returns the name of the scene with the given index, or the index as text if there is no such scene.</summary>
    public string GetName(int index) => index >= 0 && index < sceneFactories.Count ? sceneFactories.GetAt(index).Key : $"{index}";

    public void Load(string name)
    {
        if (!sceneFactories.ContainsKey(name))
        {
            throw new InvalidOperationException($"The scene '{name}' does not exist. The existing scenes are: {string.Join(", ", Names)}.");
        }

        requestedName = name;
    }

    /// <summary>Prepares the pictures of a screen that the player will probably open next, so that it appears without a delay.</summary>
    public void PreloadPictures(string name)
    {
        Node canvas = new("canvas", Box.InParent(0, 0, Host.CanvasWidth, Host.CanvasHeight), sceneFactories[name]());
        host.Pictures.Preload(canvas);
    }

    internal void LoadRequestedScene()
    {
        if (requestedName != null)
        {
            string name = requestedName;
            requestedName = null;
            ChangeScene(name);
        }
    }

    private void ChangeScene(string name)
    {
        if (Current is { IsInScene: true })
        {
            host.RunSafely(host.Root, () => Leaving.Raise(CurrentName));
            host.Sounds.StopAllIn(Current, 0.3);
            Current.Destroy();
        }

        CurrentName = name;
        host.RunSafely(host.Root, () =>
        {
            Current = sceneFactories[name]();
            host.Root.Add(Current);
            Current.SendToBack(); // nodes that stay when the screen changes must be drawn in front of the new screen
            Loaded.Raise(name);
        });
    }
}
