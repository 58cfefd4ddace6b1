using Korval.Net;

namespace Korval.Practice;

/// <summary>The commands with which players manage their account, send Gold to others and search for players.</summary>
internal static class AccountCommands
{
    private const int PhoneVerificationGold = 2_000, DefaultPageLength = 6;

    public static void RegisterCommands(PracticeServer server)
    {
        server.OnPlayerCommand("CHANGE_PASSWORD", ChangePassword);
        server.OnPlayerCommand("PHONE.ACTIVE", VerifyPhone);
        server.OnPlayerCommand("TRANSFER", Transfer);
        server.OnPlayerCommand("FRIEND.LIST", SearchPlayers);
        server.OnPlayerCommand("SOCIAL.VALIDATE_FB_SHARING", static (session, _) =>
        {
            string webAddress = session.Server.Options.WebAddress;
            session.Reply("SOCIAL.VALIDATE_FB_SHARING", reply => reply
                .WriteString(webAddress + "update").WriteString("Korval").WriteString(webAddress + "picture")
                .WriteString("Vào chơi cùng mình nhé!"));
        });
        server.OnPlayerCommand("SOCIAL.COMPLETE_FB_SHARING", static (session, _) =>
            session.Reply("SOCIAL.COMPLETE_FB_SHARING", static reply => reply.WriteString("Cảm ơn bạn đã chia sẻ!")));
    }

    private static void ChangePassword(Session session, IncomingMessage request)
    {
        string oldPassword = request.ReadString();
        string newPassword = request.ReadString();
        Account player = session.Player;
        if (player.Password.Length == 0)
        {
            throw new RefusedException("Tài khoản chơi ngay không có mật khẩu.");
        }

        if (!session.Server.Accounts.IsPasswordCorrect(player, oldPassword))
        {
            throw LoginCommands.CreateWrongPasswordError(oldPassword, "Mật khẩu cũ không đúng.");
        }

        LoginCommands.RequireValidPassword(newPassword);
        session.Server.Accounts.SetPassword(player, newPassword);
        session.Reply("CHANGE_PASSWORD");
    }

    // No real verification takes place: the player immediately gets a made-up phone number, and some Gold the first time.
    private static void VerifyPhone(Session session, IncomingMessage request)
    {
        Account player = session.Player;
        session.Reply("PHONE.ACTIVE", reply => reply.WriteString(session.Server.Options.WebAddress + "verify-phone"));
        if (player.Phone.Length == 0)
        {
            player.Phone = $"09{player.Id % 100_000_000:00000000}";
            session.Server.Cashier.Credit(player, PaymentKind.Gift, PhoneVerificationGold);
            session.Server.SystemMessages.Send(
                player, $"Số điện thoại {player.Phone} đã được xác thực. Bạn được tặng {PhoneVerificationGold:N0} Gold.");
        }
    }

    private static void Transfer(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        long gold = request.ReadLong();
        PracticeServer server = session.Server;
        Account sender = session.Player;
        Account receiver = server.Accounts.Find(name) ?? BotAccounts.Find(name) ?? throw new RefusedException("Không tìm thấy người chơi.");
        if (receiver == sender)
        {
            throw new RefusedException("Bạn không thể chuyển Gold cho chính mình.");
        }

        server.Cashier.Charge(sender, PaymentKind.Transfer, gold);
        Relief.RecordGift(server, sender, gold);
        session.Reply("TRANSFER");
        server.SystemMessages.Send(sender, $"Bạn đã chuyển {gold:N0} Gold cho {receiver.Name}.");
        if (BotAccounts.Includes(receiver))
        {
            server.Clock.After(4, () => server.PrivateMessages.Send(receiver, sender, "Mình nhận được Gold rồi, cảm ơn bạn nhiều nha!"));
        }
        else
        {
            server.Cashier.Credit(receiver, PaymentKind.Transfer, gold);
            server.SystemMessages.Send(receiver, $"{sender.Name} đã chuyển cho bạn {gold:N0} Gold.", isAboutGift: true);
        }
    }

    private static void SearchPlayers(Session session, IncomingMessage request)
    {
        request.ReadByte();
        string nameFilter = request.ReadString().Trim();
        int page = Math.Max(1, request.ReadShort());
        PracticeServer server = session.Server;
        int pageLength = server.Options.PageLength ?? DefaultPageLength;
        Account[] matches =
        [
            .. server.Accounts.All.Concat(BotAccounts.LobbyBots).Concat(BotAccounts.TableOnlyBots).DistinctBy(static player => player.Name)
                .Where(player => player != session.Account && player.Name.Contains(nameFilter, StringComparison.OrdinalIgnoreCase))
                .OrderByDescending(server.PrivateMessages.IsOnline)
                .ThenBy(static player => player.Name.Length)
                .ThenBy(static player => player.Name, StringComparer.Ordinal),
        ];
        Account[] shownPlayers = [.. matches.Skip((page - 1) * pageLength).Take(pageLength)];
        session.Reply("FRIEND.LIST", reply => reply
            .WriteList(shownPlayers, (row, player) => row
                .WriteLong(player.Id).WriteAsciiString(player.Name).WriteByte(0).WriteShort(player.Avatar).WriteAsciiString("")
                .WriteLong(player.Gold).WriteLong(player.Man).WriteBool(server.PrivateMessages.IsOnline(player)))
            .WriteShort(page - 1).WriteShort(page * pageLength < matches.Length ? page + 1 : 0));
    }
}
