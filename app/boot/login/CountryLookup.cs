namespace Korval.Boot.Login;

/// <summary>Finds out the player's country, which every login tells the server: from the page that the server names, or from a second one.</summary>
internal sealed class CountryLookup : Component
{
    private const double Limit = 4;
    private readonly List<Action> waiting = [];
    private bool running;

    /// <summary>Calls as soon as the country is known, or when nobody knows it.</summary>
    public void WhenKnown(Action then)
    {
        if (Host.Get<SessionData>().countryCode.Length > 0)
        {
            then();
            return;
        }

        waiting.Add(then);
        if (!running)
        {
            running = true;
            getCountryCodeURL();
        }
    }

    private void getCountryCodeURL() => this.Ask(
        new OutgoingRequest("IP_LOOKUP.URL").WriteString(AppUtil.PlatformTag),
        reply => Look(reply.ReadString()),
        refused: () => Look(""),
        quiet: true,
        within: Limit);

    private void Look(string address) => UntilDestroyed.Run(Look(address, Host.Get<AppUtil>().Settings.CountryPage));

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
        page?.Trim().TrimStart('\uFEFF') is { Length: <= 8 } code && code.All(char.IsAsciiLetterOrDigit) ? code : null;
}
