namespace Korval.Engine;

/// <summary>
/// Opens web pages. This class only records the address. The window registers a subclass that starts the player's browser.
/// </summary>
public class Browser
{
    /// <summary>The last address that was opened. Used by tests.</summary>
    public string? LastOpenedAddress { get; private set; }

    /// <summary>Opens an http or https address. Returns false for any other address, or if no browser opens.</summary>
    public bool Open(string? address)
    {
        if (!WebAddress.IsValid(address))
        {
            return false;
        }

        LastOpenedAddress = address;
        return OpenAddress(new Uri(address!).AbsoluteUri); // escapes quotes, which could otherwise end the address in a command line
    }

    protected virtual bool OpenAddress(string address) => true;
}
