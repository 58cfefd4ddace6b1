using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Special hands, and the end of a match.</summary>
public partial class TLMNControler
{
    private Routine? announcing;

    /// <summary>The slot whose hand has won as it was dealt; below 0 nobody's.</summary>
    protected int WhiteWinner { get; private set; } = -1;

    protected static string specialHandLabel(string key) => key switch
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
        if (kind is not (0 or 2) || label.Length == 0)
        {
            return;
        }

        if (key == "freeze")
        {
            SeatOf(slot)?.Word.Show(label, TagColour.Red);
            return;
        }

        WhiteWinner = key == "white_win" ? slot : -1; // his cards tell which hand it was, and come next
        // The cards that it speaks of are still in the air: they hit the table, then it is called out.
        announcing?.Stop();
        announcing = UntilDestroyed.Run(Announce(label, key.EndsWith("_pair", StringComparison.Ordinal)));
        if (WhiteWinner >= 0)
        {
            felt.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
            SeatOf(slot)?.Celebrate();
        }
    }

    private IEnumerator<Wait> Announce(string label, bool isPlay)
    {
        if (isPlay)
        {
            yield return Motion.PlayCard;
            plays.Node.Shake(12, 0.4);
        }

        Host.Sounds.Play("start_match", SoundChannel.Interface);
        Banner.Call(label, endsMatch: WhiteWinner >= 0);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        awaited = -1;
        foreach (MatchResult result in results)
        {
            PileOf(result.Slot)?.HideCount();
        }

        EndMatch(results);
    }

    protected override (string, TagColour) WordFor(MatchResult result)
    {
        TagColour colour = result.Money > 0 ? TagColour.Gold : TagColour.Soft;
        string frozen = specialHandLabel("freeze"); // says more than the place
        return SeatOf(result.Slot)?.Word.Text == frozen ? (frozen, colour) : (PlaceName(result), colour);
    }

    protected virtual string PlaceName(MatchResult result) => result.Grade switch { 1 => "NHẤT", 4 => "BÉT", _ => "HÒA" };
}
