namespace Korval.Boot.Overlays;

/// <summary>Asks players of the zone to the own table: a few at a time, and not again at once.</summary>
internal sealed class Invites : Component, IInvites
{
    private const string Players = "LIST_ZONE_PLAYER";
    private const int Most = 10, inviteCooldown = 10;
    private Routine? cooldown;

    private bool hasSendInvite => cooldown is { Done: false };

    private ICardTable? Table => Host.Get<GameRegistry>().Table;

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnScene);

    // Who goes to another table may invite at once.
    private void OnScene(string name)
    {
        if (name == SceneNames.TableList)
        {
            cooldown?.Stop();
        }
    }

    public void sendInvite(Control? pressed = null)
    {
        if (hasSendInvite)
        {
            Host.Get<AppUtil>().ShowMessage($"Bạn phải chờ {inviteCooldown} giây nữa mới có thể tiếp tục mời người chơi khác.");
            return;
        }

        Routine pause = cooldown = UntilDestroyed.After(inviteCooldown, static () => { });
        int most = Host.Random.Next(Most) + 1;
        ICardTable? table = Table;
        pressed?.Waiting = true;
        this.Send(new(Players), reply =>
        {
            List<string> names = ReadNames(reply);
            if (names.Count == 0 && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công!");
            }

            SendInvitation(new(names.Take(most)), table, told: false, GiveBack);
        }, lost: () =>
        {
            pause.Stop(); // nobody has been asked
            GiveBack();
        });

        void GiveBack() => pressed?.Waiting = false;
    }

    public void FindPlayers(Component asker, Action<IReadOnlyList<string>?> found) => asker.Ask(new(Players), reply => found([.. ReadNames(reply).Distinct()]), () => found(null));

    public void Invite(string name) => SendInvitation(new([name]), Table, told: false);

    private static List<string> ReadNames(IncomingMessage reply) => reply.ReadList(reply.ReadShort(), static player =>
    {
        player.ReadLong();
        string name = player.ReadAsciiString();
        player.ReadByte();
        player.ReadLong();
        player.ReadLong();
        player.ReadLong();
        player.ReadShort();
        player.ReadAsciiString();
        player.ReadShort();
        return name;
    });

    // One after the other, since a reply does not say whose it is. The player is told what comes of the first, and asks nobody to
    // a table that he has left.
    private void SendInvitation(Queue<string> names, ICardTable? table, bool told, Action? settled = null)
    {
        if (table != Table || !names.TryDequeue(out string? name) || !Host.Get<RequestSender>().Socket.IsConnected)
        {
            settled?.Invoke();
            return;
        }

        this.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ =>
        {
            settled?.Invoke();
            if (!told && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công");
            }

            SendInvitation(names, table, told: true);
        }, lost: () => SendInvitation(names, table, told: true, settled), quiet: told);
    }
}
