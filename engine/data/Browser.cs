namespace Korval.Engine;

/// <summary>The way out of the program: the player's browser. The window gives the real one.</summary>
public class Browser
{
    /// <summary>What was opened last; tests look here.</summary>
    public string? LastOpened { get; private set; }

    /// <summary>Opens a web address in the browser; anything else is refused.</summary>
    public bool Open(string? address)
    {
        if (!WebAddress.IsValid(address))
        {
            return false;
        }

        LastOpened = address;
        return OpenAddress(new Uri(address!).AbsoluteUri); // a quote in it could end its place in a command line
    }

    protected virtual bool OpenAddress(string address) => true;
}
