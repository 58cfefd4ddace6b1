/*
 * Logs a test client in, sends requests through an empty component on its screen and compares the
 * lines in Host.LogLines with what may stand there. The constructor brings the client to the lobby
 * before each test, as the expected lines name the player, the scene and the balance. The tests
 * replace a server command's handler first and send afterwards, then advance the host's clock so
 * that replies and timeouts can happen. GetLines picks out the lines about one event.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Net;

/// <summary>A supporter can see in the log why a request of a player has failed, but nothing private.</summary>
public sealed class LogTests : IDisposable
{
    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly Screen screen = new();

    private sealed class Screen : Component;

    public LogTests()
    {
        client.LogIn();
        client.Host.Show(new("screen", Box.FillParent, screen));
        client.Host.Advance(1);
    }

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Comparing the whole array with an expected one also checks the count, so a second line about
    /// the same event fails the test.
    /// </summary>
    private string[] GetLines(string text) => [.. client.Host.LogLines.Select(static line => $"{line}").Where(line => line.Contains(text))];

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_refusal_is_logged_once_with_the_player_screen_and_balance(bool isQuiet)
    {
        // The card number and the line break are there to be changed: the log has to show "…" for
        // the 13 digits and a space for the break, so the entry stays on one line.
        client.Server.OnPlayerCommand("RECHARGE_BY_SC_EX", static (_, _) => throw new RefusedException("Thẻ 9000000000001 đã dùng.\nVui lòng thử thẻ khác."));
        OutgoingRequest request = new("RECHARGE_BY_SC_EX");
        if (isQuiet)
        {
            screen.SendInBackground(request, static _ => { });
        }
        else
        {
            screen.Send(request);
        }

        client.Host.Advance(1);
        Assert.Equal(
            ["Info: [maytrang, Lobby, 2,000,000 Gold] The server has refused 'RECHARGE_BY_SC_EX': Thẻ … đã dùng. Vui lòng thử thẻ khác."],
            GetLines("Thẻ"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Requests_without_a_reply_are_logged(bool isConnectionLost)
    {
        client.Server.OnPlayerCommand("TAIXIU.BET", static (_, _) => { });
        // The handler above answers nothing, so only the timeout of 8 or the broken connection can
        // end this wait.
        screen.SendAndWait(new OutgoingRequest("TAIXIU.BET").WriteLong(1_000).WriteByte(0), timeoutSeconds: 8);
        client.Host.Advance(1);
        if (isConnectionLost)
        {
            client.BreakConnection();
        }

        // With the second before it this makes 11 seconds, more than the timeout of 8. A broken
        // connection must lead to the same single warning, not to one for the break and another
        // for the timeout.
        client.Host.Advance(10);
        Assert.Equal(["Warning: [maytrang, Lobby, 2,000,000 Gold] The server has not replied to 'TAIXIU.BET'."], GetLines("not replied"));
    }

    /// <summary>Each request is sent twice, because the second one is often refused.</summary>
    [Fact]
    public void The_logs_of_client_and_server_contain_no_passwords_codes_or_messages()
    {
        const string Password = "matkhau1", Text = "đừng kể ai", CardCode = "9000000000001", CardSerial = "10000000001", GiftCode = "KORVAL1234";
        // The private message below needs an existing recipient.
        client.Server.Accounts.Create("trangtron", Password);
        Func<OutgoingRequest>[] createRequests =
        [
            static () => new OutgoingRequest("CHANGE_PASSWORD").WriteString(Password).WriteString(Password + "2"),
            static () => new OutgoingRequest("RECHARGE_BY_SC_EX").WriteAsciiString("VTT").WriteAsciiString(CardCode).WriteAsciiString(CardSerial).WriteAsciiString("100000"),
            static () => new OutgoingRequest("RECHARGE_BY_GIFT_CODE").WriteAsciiString(GiftCode),
            static () => new OutgoingRequest("PM.CREATE").WriteAsciiString("trangtron").WriteString(Text),
            static () => new OutgoingRequest("CHAT.SEND").WriteString(Text).WriteByte(0).WriteLong(0),
            static () => new OutgoingRequest("FEEDBACK").WriteString(Text),
        ];
        foreach (Func<OutgoingRequest> createRequest in createRequests)
        {
            screen.Send(createRequest());
            screen.Send(createRequest());
            client.Host.Advance(3);
        }

        // Without this check the test could pass with refused codes, or with no log lines at all
        // to search.
        Assert.Equal(2, GetLines("Nạp Gold").Length + GetLines("Quà tặng").Length); // the codes were valid
        // The new password is the old one with "2" added, so a search for Password finds both.
        Assert.All(client.Host.LogLines, static line =>
            Assert.All([Password, Text, CardCode, CardSerial, GiftCode], secret => Assert.DoesNotContain(secret, $"{line}")));
    }
}
