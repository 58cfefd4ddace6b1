namespace Korval.Engine;

/// <summary>Screens by name. Loading takes effect after the current frame and ends the screen before it.</summary>
public sealed class SceneManager(Host host)
{
    private readonly OrderedDictionary<string, Func<Node>> sceneFactories = [];
    private string? requestedName;

    public string CurrentName { get; private set; } = "";

    /// <summary>The root of the screen that shows; it ends when another one is loaded.</summary>
    public Node? Current { get; private set; }

    /// <summary>The screen that shows is about to end: the last moment to take a picture of it.</summary>
    public Signal<string> Leaving { get; } = new();
    public Signal<string> Loaded { get; } = new();

    public void Add(string name, Func<Node> createScene) => sceneFactories[name] = createScene;
    public bool Has(string name) => sceneFactories.ContainsKey(name);
    public IEnumerable<string> Names => sceneFactories.Keys;

    /// <summary>By its place among all, from 0; a number beyond them names none.</summary>
    public string NameAt(int index) => index >= 0 && index < sceneFactories.Count ? sceneFactories.GetAt(index).Key : $"{index}";

    public void Load(string name)
    {
        if (!sceneFactories.ContainsKey(name))
        {
            throw new InvalidOperationException($"No scene '{name}'. There are: {string.Join(", ", Names)}.");
        }

        requestedName = name;
    }

    /// <summary>The player will probably go there next: its pictures are made while he is still busy here.</summary>
    public void PreparePictures(string name) => host.Pictures.Preload(new Node("canvas", Box.InParent(0, 0, Host.CanvasWidth, Host.CanvasHeight), sceneFactories[name]()));

    internal void Step()
    {
        if (requestedName != null)
        {
            string name = requestedName;
            requestedName = null;
            Change(name);
        }
    }

    private void Change(string name)
    {
        if (Current is { IsLive: true })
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
            Current.SendToBack(); // what outlives scenes lies over them
            Loaded.Raise(name);
        });
    }
}
