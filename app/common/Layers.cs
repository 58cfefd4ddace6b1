namespace Korval.Common;

/// <summary>What lies over the screens, from back to front.</summary>
public enum Layer
{
    /// <summary>Windows of small games, and the chat.</summary>
    Windows,

    /// <summary>The button that opens them.</summary>
    Floating,

    /// <summary>Panels and questions with their scrims.</summary>
    Panels,

    /// <summary>Coins, banners: nothing that is pressed.</summary>
    Notices,

    /// <summary>The loading cover and the lost link.</summary>
    Top,
}

/// <summary>The layers over the screens. They and all on them end with a fresh start of the app.</summary>
public sealed class Layers
{
    private readonly Node[] layers;

    public Layers(Host host)
    {
        layers = [.. Enum.GetNames<Layer>().Select(name => new Node(name, Box.FillParent))];
        host.Root.Add(layers);
        host.Panes.PanelLayer = this[Layer.Panels];
    }

    public Node this[Layer layer] => layers[(int)layer];
}
