namespace Korval.Engine;

/// <summary>The way out of the program: the player's browser. The window gives the real one.</summary>
public class Outside
{
    /// <summary>What was opened last; tests look here.</summary>
    public string? LastOpened { get; private set; }

    /// <summary>Opens a web address in the browser; anything else is refused.</summary>
    public bool Open(string? address)
    {
        if (!Addresses.IsWeb(address))
        {
            return false;
        }

        LastOpened = address;
        return OpenAddress(address!);
    }

    protected virtual bool OpenAddress(string address) => true;
}
