using Korval.Common;
using Korval.Engine;
using Korval.Net;

namespace Korval.Boot.Login;

/// <summary>Finds out the player's country, which every login tells the server: from the page that the server names, or from a second one.</summary>
internal sealed class CountryLookup : Component
{
    private const double Limit = 4;
    private readonly List<Action> waiting = [];
    private bool running;

    /// <summary>Looks anew; whoever asks meanwhile waits for the same answer. Always calls back, found or not.</summary>
    public void getCountryCodeURL(Action? then = null)
    {
        if (then != null)
        {
            waiting.Add(then);
        }

        if (!running)
        {
            running = true;
            this.Send(
                new OutgoingRequest("IP_LOOKUP.URL").WriteString(AppUtil.PlatformTag),
                reply =>
                {
                    string address = reply.ReadString();
                    UntilDestroyed.Run(Look(address, Host.Get<AppUtil>().Settings.CountryPage));
                },
                Finish);
        }
    }

    private IEnumerator<Wait> Look(params string[] addresses)
    {
        foreach (string address in addresses)
        {
            if (address.Length > 0)
            {
                Download page = UntilDestroyed.Own(Host.Get<Web>().Get(address, Limit, mostBytes: 1024));
                yield return page;
                if (CodeIn(page.Text) is { } code)
                {
                    Host.Get<SessionData>().countryCode = code;
                    break;
                }
            }
        }

        Finish();
    }

    private void Finish()
    {
        running = false;
        Action[] told = [.. waiting];
        waiting.Clear();
        foreach (Action then in told)
        {
            then();
        }
    }

    /// <summary>None for what is no code, such as an error page.</summary>
    private static string? CodeIn(string? page) =>
        page?.Trim() is { Length: <= 8 } code && code.All(char.IsAsciiLetterOrDigit) ? code : null;
}
