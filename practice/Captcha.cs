using System.Collections.Concurrent;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// If the settings want it, a device has to open a page before its guest may play: whoever does that is taken for a person.
/// </summary>
public sealed class Captcha
{
    private const string PageName = "captcha-";

    private readonly PracticeServer server;
    private readonly ConcurrentQueue<string> opened = []; // pages are read beside the server's own thread
    private readonly Dictionary<string, Session> asked = [];
    private readonly HashSet<string> passed = [];

    internal Captcha(PracticeServer server)
    {
        this.server = server;
        server.On("LOGIN_NOW.CAPTCHA", Ask);
        server.Clock.Every(0.25, LetIn);
    }

    private void Ask(Session session, IncomingMessage request)
    {
        request.ReadAsciiString();
        request.ReadAsciiString();
        string page = PageName + Accounts.HashOf(request.ReadString())[..16];
        bool isNeeded = server.Options.Captcha && !passed.Contains(page);
        if (isNeeded)
        {
            asked[page] = session;
        }

        session.Reply("LOGIN_NOW.CAPTCHA", reply => reply.WriteInt(isNeeded ? 1 : 0).WriteString(isNeeded ? server.Options.WebAddress + page : ""));
    }

    /// <summary>What is to be read on a page of this kind; none for any other page.</summary>
    internal string? Open(string page)
    {
        if (!page.StartsWith(PageName, StringComparison.Ordinal))
        {
            return null;
        }

        opened.Enqueue(page);
        return "Cảm ơn bạn. Hãy quay lại game để chơi.";
    }

    private void LetIn()
    {
        while (opened.TryDequeue(out string? page))
        {
            if (asked.Remove(page, out Session? session))
            {
                passed.Add(page);
                session.Push("LOGIN_CAPTCHA.SUCCESS", static note => note.WriteByte(0));
            }
        }
    }
}
