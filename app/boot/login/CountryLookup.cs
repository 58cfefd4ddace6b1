namespace Korval.Boot.Login;

/// <summary>
/// Finds the player's country code, which is sent with each login. The code is
/// read from a web page whose address the server sends. If that fails, the code
/// is read from a second web page, whose address is in the settings.
/// </summary>
internal sealed class CountryLookup : Component
{
    private const double TimeoutSeconds = 4;
    private readonly List<Action> pendingCallbacks = [];

    /// <summary>Calls back as soon as the country is known, or when the search for it has failed.</summary>
    public void FindCountry(Action onCompleted)
    {
        if (Host.Get<SessionData>().countryCode.Length > 0)
        {
            onCompleted();
            return;
        }

        pendingCallbacks.Add(onCompleted);
        if (pendingCallbacks.Count == 1) // otherwise the search is already running
        {
            getCountryCodeURL();
        }
    }

    private void getCountryCodeURL() => this.SendAndWait(
        new OutgoingRequest("IP_LOOKUP.URL").WriteString(AppUtil.PlatformTag),
        reply => FetchCountry(reply.ReadString()),
        onRefused: () => FetchCountry(""),
        hidesErrors: true,
        timeoutSeconds: TimeoutSeconds);

    private void FetchCountry(string address) => UntilDestroyed.Run(FetchCountry(address, Host.Get<AppUtil>().Settings.CountryPageUrl));

    private IEnumerator<Wait> FetchCountry(params string[] addresses)
    {
        string problem = "no web page for it is known";
        foreach (string address in addresses)
        {
            if (address.Length > 0)
            {
                Download page = UntilDestroyed.Own(Host.Get<Downloader>().Get(address, TimeoutSeconds, maxBytes: 1024));
                yield return page;
                if (ParseCountryCode(page.Text) is { } code)
                {
                    Host.Get<SessionData>().countryCode = code;
                    break;
                }

                problem = page.Error ?? "the web page contains something else";
            }
        }

        if (Host.Get<SessionData>().countryCode.Length == 0)
        {
            Host.Log.Warning($"The player's country is unknown: {problem}");
        }

        Finish();
    }

    private void Finish()
    {
        Action[] callbacks = [.. pendingCallbacks];
        pendingCallbacks.Clear();
        foreach (Action callback in callbacks)
        {
            callback();
        }
    }

    /// <summary>Returns null if the page is not a country code, for example an error page.</summary>
    private static string? ParseCountryCode(string? page) =>
        page?.Trim().TrimStart('\uFEFF') is { Length: <= 8 } code && code.All(char.IsAsciiLetterOrDigit) ? code : null;
}
