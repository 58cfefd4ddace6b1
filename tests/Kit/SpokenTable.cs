using Korval.Common;
using Korval.Engine;

namespace Korval.Kit;

/// <summary>Takes the place of the card table on the screen and records how the client calls it.</summary>
public sealed class SpokenTable : Component, ICardTable
{
    /// <summary>The calls with their arguments, as short texts.</summary>
    public List<string> Said { get; } = [];

    protected override void OnEnable() => Host.Get<GameRegistry>().Show(this, UntilDisabled);

    public void balanceChanged(int slot, long chip, long man) => Said.Add($"{slot}: {chip} {man}");
    public void HandleNotEnoughGold() => Said.Add("lacks Gold");
    public void showChatPanels(string sender, string text, string emoticon) => Said.Add($"{sender}: {text}{(emoticon.Length > 0 ? $"[{emoticon}]" : "")}");
}
