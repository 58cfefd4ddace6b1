using System.Numerics;

namespace Korval.Common;

// What tables, lists and the lobby may open over themselves. Each is a service of the host and outlives the screens.

/// <summary>Whose card opens, and what may be done there.</summary>
/// <param name="Name">The account's name.</param>
/// <param name="Chip">His Gold.</param>
/// <param name="Man">His second balance.</param>
/// <param name="IsFriend">He is on the own list of friends.</param>
/// <param name="Mode">"me" for the own card, "kick" where the player may send him away, else empty.</param>
public sealed record PlayerCardInfo(string Name, long Chip, long Man, long Id, bool IsFriend = false, string Mode = "");

public interface IPlayerCards
{
    void showPlayerInfo(PlayerCardInfo player);
}

public interface IReports
{
    /// <summary>A report of a player, a message to him, or feedback to those who run the portal.</summary>
    void openReportPanel(long playerId, bool report, bool feedback = false, string player = "");
}

public interface ICoins
{
    /// <summary>Coins from one point of the canvas to another (y upward): "line", "volcano" or "fireWorks".</summary>
    void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null);

    /// <summary>Takes away all coins that are still in the air.</summary>
    void delCoins();
}

public interface IInvites
{
    /// <summary>Invites some players of the zone to the own table, then not again for a while.</summary>
    void sendInvite();
}

public interface IBanners
{
    /// <summary>Tells of a jackpot on a banner over any screen; a newer one takes its place.</summary>
    void showNotifyAll(string player, string game, string bet, string prize);

    /// <summary>No banner appears until the lifetime ends: something wants to be read in peace.</summary>
    void KeepAway(Lifetime until);
}

/// <summary>Pages of the web that belong to an account.</summary>
public interface IWebPages
{
    /// <summary>A page that verifies the player; with recovery one that wins a lost password back.</summary>
    void openWebview(string address, bool recovery = false);

    /// <summary>Closes the page that is open: what it was for is done.</summary>
    void closeWebview();
}

public static class ChatChannel
{
    public const int General = 1, Table = 4, Private = 5;
}

/// <summary>What a player says.</summary>
/// <param name="Sender">His account's name.</param>
/// <param name="Text">As he typed it: show it with <see cref="Label.Tags"/> off.</param>
/// <param name="Conversation">The private conversation that it belongs to; 0 when it is for all.</param>
public sealed record ChatMessage(string Sender, string Text, long Conversation = 0);

/// <summary>The chat over all screens. It alone listens to what players say, from the login on, and hands it on.</summary>
public interface IChat
{
    /// <summary>Opens the chat at a tab, one of <see cref="ChatChannel"/>.</summary>
    void openChatBox(int channel);

    /// <summary>The chat is on the screen; the button that opens it need not be.</summary>
    bool IsOpen { get; }

    /// <summary>Loads a channel's lines; fresh drops those that are there.</summary>
    void loadChatData(int channel, bool fresh);

    /// <summary>The three newest lines of the general chat, oldest first, as typed: show them with <see cref="Label.Tags"/> off.</summary>
    IReadOnlyList<string> ChatTicker { get; }

    /// <summary>The ticker has new lines.</summary>
    Signal<IReadOnlyList<string>> ChatTickerChanged { get; }

    /// <summary>Somebody speaks to all: for windows that have a chat of their own.</summary>
    Signal<ChatMessage> GeneralMessage { get; }

    /// <summary>Somebody writes to the player alone.</summary>
    Signal<ChatMessage> PrivateMessage { get; }
}
