using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>Special hands, and the end of a match.</summary>
public sealed partial class TLMNControler
{
    private Routine? ending, announcing;

    private readonly record struct Result(int Slot, int Rank, long Money);

    private static string specialHandLabel(string key) => key switch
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

    private static string rankWord(int rank) => rank switch { 1 => "NHẤT", 4 => "BÉT", _ => "HÒA" };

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

        // The cards that it speaks of are still in the air: they hit the table, then it is called out.
        announcing?.Stop();
        announcing = UntilDestroyed.Run(Announce(label, key.EndsWith("_pair", StringComparison.Ordinal)));
    }

    private IEnumerator<Wait> Announce(string label, bool isPlay)
    {
        if (isPlay)
        {
            yield return Motion.PlayCard;
            plays.Node.Shake(12, 0.4);
        }

        Host.Sounds.Play("start_match", SoundChannel.Interface);
        Banner.Call(label);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<Result> results = message.ReadList(message.ReadByte(), static row => new Result(row.ReadByte(), row.ReadByte(), row.ReadLong()));
        ending?.Stop();
        ending = UntilDestroyed.Run(EndMatch(results));
    }

    private IEnumerator<Wait> EndMatch(List<Result> results)
    {
        const double HandsAreSeen = 0.4, CoinsFly = 0.5, GainIsSeen = 0.1, MindIsMadeUp = 1, TableIsCleared = 3;

        StopTurn();
        awaited = -1;
        foreach (Result result in results)
        {
            ShowPlace(result);
            PileOf(result.Slot)?.HideCount();
            SeatOf(result.Slot)?.AwaitCoins(result.Money > 0 ? HandsAreSeen + CoinsFly : HandsAreSeen);
        }

        yield return HandsAreSeen;
        ShowChanges(results.Where(result => result.Money <= 0));
        if (!regQuit)
        {
            PayOut(results);
        }

        yield return CoinsFly;
        ShowChanges(results.Where(result => result.Money > 0));
        yield return GainIsSeen;
        if (!regQuit)
        {
            isPlaying = false;
        }

        yield return MindIsMadeUp; // who has signed up to leave can still think better of it
        isPlaying = false;
        if (regQuit)
        {
            backToTableList();
        }

        yield return TableIsCleared;
        ending = null;
        ClearMatch();
    }

    private void ShowPlace(Result result)
    {
        if (result.Slot == MySlot)
        {
            Host.Sounds.Play(result.Money > 0 ? "phom_win" : "lost");
        }

        if (SeatOf(result.Slot) is { } seat)
        {
            // "CÓNG" says more than the place.
            string frozen = specialHandLabel("freeze");
            seat.Word.Show(seat.Word.Text == frozen ? frozen : rankWord(result.Rank), result.Money > 0 ? TagColour.Gold : TagColour.Soft);
            if (result is { Rank: 1, Money: > 0 })
            {
                seat.Celebrate();
            }
        }
    }

    private void ShowChanges(IEnumerable<Result> results)
    {
        foreach (Result result in results)
        {
            SeatOf(result.Slot)?.ShowChange(result.Money);
        }
    }

    private void PayOut(List<Result> results)
    {
        if (results.Find(result => result.Money > 0) is not { Money: > 0 } winner || SeatOf(winner.Slot) is not { } to)
        {
            return;
        }

        Host.Sounds.Play("bet", SoundChannel.Interface);
        foreach (Result loser in results.Where(result => result.Money < 0))
        {
            if (SeatOf(loser.Slot)?.Middle is { } from)
            {
                Host.Get<ICoins>().flyCoins("line", 10, from, to.Middle, holder: Node.Find("coins"));
            }
        }
    }
}
