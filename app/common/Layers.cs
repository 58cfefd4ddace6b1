namespace Korval.Common;

/// <summary>The layers over the screens, from back to front.</summary>
public enum Layer
{
    /// <summary>Game windows, the account screens and the chat.</summary>
    Windows,

    /// <summary>The floating button that opens the game windows.</summary>
    Floating,

    /// <summary>Panels and message boxes with their scrims.</summary>
    Panels,

    /// <summary>Coins and banners, which take no clicks, and the loading screen of games.</summary>
    Notices,

    /// <summary>
    /// The reminder of the player's turn, the transition between screens, the waiting overlay, and the panel for a lost connection.
    /// </summary>
    Top,
}

/// <summary>Creates the layers over the screens. They are destroyed when the client restarts.</summary>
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
