using Korval.Common;
using Korval.Engine;

namespace Korval.Kit;

/// <summary>Replaces the card table in tests of other screens, and records the calls that it receives.</summary>
public sealed class SpokenTable : Component, ICardTable
{
    /// <summary>One short text for each call, with the arguments.</summary>
    public List<string> Said { get; } = [];

    protected override void OnEnable() => Host.Get<GameRegistry>().Show(this, UntilDisabled);

    public void balanceChanged(int slot, long chip, long man) => Said.Add($"{slot}: {chip} {man}");
    public void HandleNotEnoughGold() => Said.Add("lacks Gold");
    public void showChatPanels(string sender, string text, string emoticon) => Said.Add($"{sender}: {text}{(emoticon.Length > 0 ? $"[{emoticon}]" : "")}");
}
