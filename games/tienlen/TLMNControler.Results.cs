using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Announces special hands and shows the results of a match.</summary>
internal partial class TLMNControler
{
    // Slots of players whose hand won as soon as it was dealt, and of players who have not played a single card ("cóng").
    private readonly HashSet<int> slotsWithWhiteWin = [], slotsWithoutPlayedCards = [];
    private Routine? announcementRoutine;

    protected bool HasWhiteWin(int slot) => slotsWithWhiteWin.Contains(slot);

    /// <summary>
    /// Whether to announce a special hand, such as four cards of one rank. The server also reports hands that are not announced.
    /// </summary>
    protected virtual bool ShouldShowSpecialHand(string handKey, int eventKind) => eventKind is 0 or 2;

    protected static string specialHandLabel(string handKey) => handKey switch
    {
        "freeze" => "CÓNG",
        "3_sequence_pair" => "3 đôi thông",
        "4_sequence_pair" => "4 đôi thông",
        "finish_by_3_of_spade_fail" or "finish_by_3_of_spade_block" => "Chặn kết 3 bích",
        "finish_by_3_of_spade_success" => "Kết 3 bích",
        "quad_pair" => "Tứ quý",
        "white_win" => "THẮNG TRẮNG",
        _ => "",
    };

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string key = message.ReadAsciiString();
        message.ReadAsciiString();
        int kind = message.ReadByte();
        string label = specialHandLabel(key);
        if (key == "pass_turn")
        {
            ShowPendingPass();
            OnPlayerActed(slot);
            slotWithPendingPass = slot;
            ShowPendingPass();
            return;
        }

        if (!ShouldShowSpecialHand(key, kind) || label.Length == 0)
        {
            return;
        }

        if (key == "freeze")
        {
            slotsWithoutPlayedCards.Add(slot);
            SeatOf(slot)?.StatusTag.Show(label, TagColour.Red);
            return;
        }

        bool endsMatch = key == "white_win";
        if (endsMatch)
        {
            slotsWithWhiteWin.Add(slot); // the cards arrive next and determine the name of the hand
        }

        // A special hand that was played is announced only after its cards have landed.
        announcementRoutine?.Stop();
        announcementRoutine = UntilDestroyed.Run(AnnounceSpecialHand(label, key.EndsWith("_pair", StringComparison.Ordinal), endsMatch));
        if (endsMatch)
        {
            whiteWinEffect.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
            SeatOf(slot)?.ShowWinEffects();
        }
    }

    private IEnumerator<Wait> AnnounceSpecialHand(string label, bool wasPlayed, bool endsMatch)
    {
        if (wasPlayed)
        {
            yield return AnimationSeconds.PlayCard;
            playArea.Node.Shake(12, 0.4);
        }

        PlaySound("start_match", SoundChannel.Interface);
        banner.Announce(label, endsMatch);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        slotYetToAct = -1;
        slotWithPendingPass = -1;
        AddResults(results, () =>
        {
            Queue.Delay(playArea.SecondsUntilCardsLand); // the winner's last card must have landed
            Queue.Add(() => ShowResults(results));
        });
    }

    private void ShowResults(IReadOnlyList<MatchResult> results)
    {
        foreach (MatchResult result in results)
        {
            PileOf(result.Slot)?.HideCount();
        }

        if (TakesPartInMatch(MySlot) && results.Any(result => result.Slot == MySlot && result.Money > 0))
        {
            ShowOwnWin();
        }

        EndMatch(results);
    }

    /// <summary>Called when the player has won, to show an additional effect.</summary>
    protected virtual void ShowOwnWin() { }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        TagColour colour = result.Money > 0 ? TagColour.Gold : TagColour.Soft;
        // "CÓNG" (the player has not played a single card) says more than the grade.
        string text = slotsWithoutPlayedCards.Contains(result.Slot) ? specialHandLabel("freeze") : GetResultText(result);
        return base.GetResultLook(result) with { Status = text, Colour = colour };
    }

    protected virtual string GetResultText(MatchResult result) => result.Grade switch { 1 => "NHẤT", 4 => "BÉT", _ => "HÒA" };
}
