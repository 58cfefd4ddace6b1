namespace Korval.Boot.Login;

/// <summary>Creates the requests with which players register and log in.</summary>
internal sealed class LoginRequests(Host host, Credentials credentials)
{
    private const string Language = "vi-VN";

    private string VersionTag => host.Get<AppUtil>().Settings.VersionTag;

    public OutgoingRequest CreateAccountLogin(string name, string password) =>
        CreateLogin("LOGIN_EX", request => request.WriteAsciiString(name.ToLowerInvariant()).WriteString(password));

    /// <summary>Logs in with the guest account of this computer.</summary>
    public OutgoingRequest CreateGuestLogin() => CreateDeviceLogin("LOGIN_NOW", "");

    /// <param name="token">The login token that the social network has issued.</param>
    public OutgoingRequest CreateSocialLogin(string token) => CreateDeviceLogin("LOGIN_NEW", token);

    private OutgoingRequest CreateDeviceLogin(string command, string token) => CreateLogin(
        command, request => request.WriteString(credentials.GetOrCreateDeviceId()).WriteAsciiString("").WriteString(token));

    private OutgoingRequest CreateLogin(string command, Action<OutgoingRequest> writeIdentity)
    {
        OutgoingRequest request = new OutgoingRequest(command).WriteAsciiString(VersionTag).WriteAsciiString(Language).WriteByte(0);
        writeIdentity(request);
        return request.WriteString(AppUtil.PlatformTag).WriteString(host.Get<SessionData>().countryCode).WriteByte(1);
    }

    public OutgoingRequest CreateRegistration(string name, string password) => new OutgoingRequest("REGISTER_ACCOUNT_EX")
        .WriteAsciiString(AppUtil.PlatformTag)
        .WriteAsciiString(name.ToLowerInvariant())
        .WriteAsciiString(password)
        .WriteAsciiString("0")
        .WriteString(credentials.GetOrCreateDeviceId());

    /// <summary>Asks whether a guest on this computer has to solve a captcha first.</summary>
    public OutgoingRequest CreateCaptchaCheck() => new OutgoingRequest("LOGIN_NOW.CAPTCHA")
        .WriteAsciiString(VersionTag)
        .WriteAsciiString(Language)
        .WriteString(credentials.GetOrCreateDeviceId());
}
