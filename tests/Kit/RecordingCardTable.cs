using Korval.Common;
using Korval.Engine;

namespace Korval.Kit;

/// <summary>Replaces the card table in tests of other screens, and records the calls that it receives.</summary>
public sealed class RecordingCardTable : Component, ICardTable
{
    /// <summary>One short text for each call, with the arguments.</summary>
    public List<string> Calls { get; } = [];

    protected override void OnEnable() => Host.Get<GameRegistry>().SetCurrentTable(this, UntilDisabled);

    public void balanceChanged(int slot, long chip, long man) => Calls.Add($"{slot}: {chip} {man}");
    public void HandleNotEnoughGold() => Calls.Add("lacks Gold");
    public void showChatPanels(string sender, string text, string emoticon) => Calls.Add($"{sender}: {text}{(emoticon.Length > 0 ? $"[{emoticon}]" : "")}");
}
