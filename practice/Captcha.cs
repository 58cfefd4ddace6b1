using System.Collections.Concurrent;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// If the options require it, a guest has to open a web page before they can play from a new device. Opening the page counts as
/// proof that they are a person.
/// </summary>
public sealed class Captcha
{
    private const string PageNamePrefix = "captcha-";

    private readonly PracticeServer server;
    private readonly ConcurrentQueue<string> openedPages = []; // pages are requested on other threads
    private readonly Dictionary<string, Session> waitingSessions = [];
    private readonly HashSet<string> solvedPages = [];

    internal Captcha(PracticeServer server)
    {
        this.server = server;
        server.On("LOGIN_NOW.CAPTCHA", SendPageAddress);
        server.Clock.Every(0.25, AdmitWaitingPlayers);
    }

    private void SendPageAddress(Session session, IncomingMessage request)
    {
        request.ReadAsciiString();
        request.ReadAsciiString();
        string page = PageNamePrefix + Accounts.GetHash(request.ReadString())[..16];
        bool isNeeded = server.Options.RequiresCaptcha && !solvedPages.Contains(page);
        if (isNeeded)
        {
            waitingSessions[page] = session;
        }

        string pageAddress = isNeeded ? server.Options.WebAddress + page : "";
        session.Reply("LOGIN_NOW.CAPTCHA", reply => reply.WriteInt(isNeeded ? 1 : 0).WriteString(pageAddress));
    }

    /// <summary>Called when a browser opens a page. Returns its text, or null if the page is not a captcha.</summary>
    internal string? HandlePageRequest(string page)
    {
        if (!page.StartsWith(PageNamePrefix, StringComparison.Ordinal))
        {
            return null;
        }

        openedPages.Enqueue(page);
        return "Cảm ơn bạn. Hãy quay lại game để chơi.";
    }

    private void AdmitWaitingPlayers()
    {
        while (openedPages.TryDequeue(out string? page))
        {
            if (waitingSessions.Remove(page, out Session? session))
            {
                solvedPages.Add(page);
                session.SendEvent("LOGIN_CAPTCHA.SUCCESS", static message => message.WriteByte(0));
            }
        }
    }
}
