namespace Korval.Engine;

/// <summary>Screens by name. Loading takes effect after the current frame and ends the screen before it.</summary>
public sealed class Scenes(Host host)
{
    private readonly OrderedDictionary<string, Func<Node>> makers = [];
    private string? wanted;

    public string Name { get; private set; } = "";

    /// <summary>The root of the screen that shows; it ends when another one is loaded.</summary>
    public Node? Current { get; private set; }

    /// <summary>The screen that shows is about to end: the last moment to take a picture of it.</summary>
    public Signal<string> Leaving { get; } = new();
    public Signal<string> Loaded { get; } = new();

    public void Add(string name, Func<Node> make) => makers[name] = make;
    public bool Has(string name) => makers.ContainsKey(name);
    public IEnumerable<string> Names => makers.Keys;

    /// <summary>By its place among all, from 0; a number beyond them names none.</summary>
    public string NameOf(int place) => place >= 0 && place < makers.Count ? makers.GetAt(place).Key : $"{place}";

    public void Load(string name)
    {
        if (!makers.ContainsKey(name))
        {
            throw new InvalidOperationException($"No scene '{name}'. There are: {string.Join(", ", Names)}.");
        }

        wanted = name;
    }

    /// <summary>The player will probably go there next: its pictures are made while he is still busy here.</summary>
    public void Prepare(string name) => host.Pictures.Prepare(new Node("canvas", Box.In(0, 0, Host.CanvasWidth, Host.CanvasHeight), makers[name]()));

    internal void Step()
    {
        if (wanted != null)
        {
            string name = wanted;
            wanted = null;
            Change(name);
        }
    }

    private void Change(string name)
    {
        if (Current is { IsLive: true })
        {
            host.Guard(host.Root, () => Leaving.Raise(Name));
            host.Sounds.End(Current, 0.3);
            Current.Destroy();
        }

        Name = name;
        host.Guard(host.Root, () =>
        {
            Current = makers[name]();
            host.Root.Add(Current);
            Current.ToBack(); // what outlives scenes lies over them
            Loaded.Raise(name);
        });
    }
}
