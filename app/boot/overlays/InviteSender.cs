namespace Korval.Boot.Overlays;

/// <summary>Invites other players to the player's table: up to ten at a time, followed by a cooldown.</summary>
internal sealed class InviteSender : Component, IInvites
{
    private const string ListPlayersCommand = "LIST_ZONE_PLAYER";
    // inviteCooldown is in seconds.
    private const int MaxInvites = 10, inviteCooldown = 10;
    private Routine? cooldownRoutine;

    private bool hasSendInvite => cooldownRoutine is { Done: false };

    private ICardTable? Table => Host.Get<GameRegistry>().Table;

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnSceneLoaded);

    // The cooldown ends when the player leaves the table, so that they can send invitations from another table immediately.
    private void OnSceneLoaded(string name)
    {
        if (name == SceneNames.TableList)
        {
            cooldownRoutine?.Stop();
        }
    }

    public void sendInvite(Control? pressedControl = null)
    {
        if (hasSendInvite)
        {
            Host.Get<AppUtil>().ShowMessage($"Bạn phải chờ {inviteCooldown} giây nữa mới có thể tiếp tục mời người chơi khác.");
            return;
        }

        Routine cooldown = UntilDestroyed.After(inviteCooldown, static () => { });
        cooldownRoutine = cooldown;
        int inviteCount = Host.Random.Next(MaxInvites) + 1;
        ICardTable? table = Table;
        pressedControl?.Waiting = true;
        this.Send(new(ListPlayersCommand), reply =>
        {
            List<string> names = ReadPlayerNames(reply);
            if (names.Count == 0 && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công!");
            }

            SendInvitation(new(names.Take(inviteCount)), table, pressedControl);
        }, onFailed: () =>
        {
            cooldown.Stop(); // no invitation has been sent, so the player can try again immediately
            pressedControl?.Waiting = false;
        });
    }

    public void FindPlayersToInvite(Component screen, Action<IReadOnlyList<string>?> onFound) => screen.SendAndWait(
        new(ListPlayersCommand),
        reply => onFound([.. ReadPlayerNames(reply).Distinct()]),
        () => onFound(null));

    public void Invite(string name) => SendInvitation(new([name]), Table);

    private static List<string> ReadPlayerNames(IncomingMessage reply) => reply.ReadList(reply.ReadShort(), static player =>
    {
        player.ReadLong(); // the player's id
        string name = player.ReadAsciiString();
        player.ReadByte();
        player.ReadLong(); // Gold
        player.ReadLong(); // the balance in Man
        player.ReadLong();
        player.ReadShort(); // the avatar
        player.ReadAsciiString();
        player.ReadShort();
        return name;
    });

    // Sends one invitation after the other, because a reply does not say which invitation it belongs to. The player is informed of the first
    // result only. If they leave the table, the remaining invitations are not sent.
    private void SendInvitation(Queue<string> names, ICardTable? table, Control? pressedControl = null, bool isFirst = true)
    {
        if (table != Table || !Host.Get<RequestSender>().Socket.IsConnected || !names.TryDequeue(out string? name))
        {
            pressedControl?.Waiting = false;
            return;
        }

        this.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ =>
        {
            pressedControl?.Waiting = false;
            if (isFirst && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công");
            }

            SendInvitation(names, table, isFirst: false);
        }, onFailed: () => SendInvitation(names, table, pressedControl, isFirst: false), hidesErrors: !isFirst);
    }
}
