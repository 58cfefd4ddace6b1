namespace Korval.Boot.Overlays;

/// <summary>Asks players of the zone to the own table: a few at a time, and not again at once.</summary>
internal sealed class InviteSender : Component, IInvites
{
    private const string ListPlayersCommand = "LIST_ZONE_PLAYER";
    private const int MaxInvites = 10, inviteCooldown = 10;
    private Routine? cooldownRoutine;

    private bool hasSendInvite => cooldownRoutine is { Done: false };

    private ICardTable? Table => Host.Get<GameRegistry>().Table;

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnSceneLoaded);

    // Who goes to another table may invite at once.
    private void OnSceneLoaded(string name)
    {
        if (name == SceneNames.TableList)
        {
            cooldownRoutine?.Stop();
        }
    }

    public void sendInvite(Control? pressed = null)
    {
        if (hasSendInvite)
        {
            Host.Get<AppUtil>().ShowMessage($"Bạn phải chờ {inviteCooldown} giây nữa mới có thể tiếp tục mời người chơi khác.");
            return;
        }

        Routine pause = cooldownRoutine = UntilDestroyed.After(inviteCooldown, static () => { });
        int most = Host.Random.Next(MaxInvites) + 1;
        ICardTable? table = Table;
        pressed?.Waiting = true;
        this.Send(new(ListPlayersCommand), reply =>
        {
            List<string> names = ReadNames(reply);
            if (names.Count == 0 && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công!");
            }

            SendInvitation(new(names.Take(most)), table, isResultShown: false, EndWaiting);
        }, onFailed: () =>
        {
            pause.Stop(); // nobody has been asked
            EndWaiting();
        });

        void EndWaiting() => pressed?.Waiting = false;
    }

    public void FindPlayers(Component screen, Action<IReadOnlyList<string>?> onFound) => screen.SendAndWait(new(ListPlayersCommand), reply => onFound([.. ReadNames(reply).Distinct()]), () => onFound(null));

    public void Invite(string name) => SendInvitation(new([name]), Table, isResultShown: false);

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
    private void SendInvitation(Queue<string> names, ICardTable? table, bool isResultShown, Action? onFirstResult = null)
    {
        if (table != Table || !names.TryDequeue(out string? name) || !Host.Get<RequestSender>().Socket.IsConnected)
        {
            onFirstResult?.Invoke();
            return;
        }

        this.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ =>
        {
            onFirstResult?.Invoke();
            if (!isResultShown && table == Table)
            {
                Host.Get<AppUtil>().ShowSuccess("Gửi lời mời thành công");
            }

            SendInvitation(names, table, isResultShown: true);
        }, onFailed: () => SendInvitation(names, table, isResultShown: true, onFirstResult), hidesErrors: isResultShown);
    }
}
