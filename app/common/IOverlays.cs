using System.Numerics;
using Korval.Engine;

namespace Korval.Common;

/// <summary>Whose card opens, and what may be done there.</summary>
/// <param name="Name">The account's name.</param>
/// <param name="Chip">His Gold.</param>
/// <param name="Man">His second balance.</param>
/// <param name="Id">His number.</param>
/// <param name="IsFriend">He is on the own list of friends.</param>
/// <param name="Mode">"me" for the own card, "kick" where the player may send him away, else empty.</param>
public sealed record PlayerCardInfo(string Name, long Chip, long Man, long Id, bool IsFriend = false, string Mode = "");

/// <summary>What tables and lists may open over themselves. It lives longer than any of them.</summary>
public interface IOverlays
{
    void showPlayerInfo(PlayerCardInfo player);

    /// <summary>Coins from one point of the canvas to another (y upward): "line", "volcano" or "fireWorks".</summary>
    void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null);

    /// <summary>Takes away all coins that are still in the air.</summary>
    void delCoins();

    /// <summary>Opens the chat at a tab: <see cref="ChatChannel"/>.</summary>
    void openChatBox(int channel);
    void openSettingPanel();
    void showRechargeScene(bool fromTable);

    /// <summary>Invites some players of the zone to the own table.</summary>
    void sendInvite();

    /// <summary>The large question with one act; closing it declines.</summary>
    void showConfirmDialog(string text, string act, Action onConfirm, string title = "Xác nhận", Action? onDecline = null);
    void closeConfirmDialog();

    /// <summary>The newest lines of the general chat, oldest first.</summary>
    IReadOnlyList<string> ChatTicker { get; }
    Signal<bool> ChatTickerChanged { get; }

    /// <summary>Loads the general chat's lines anew.</summary>
    void loadChatData(int channel, bool fresh);
}

public static class ChatChannel
{
    public const int General = 1, Table = 4, Private = 5;
}
