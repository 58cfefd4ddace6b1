namespace Korval.Practice.Chan;

/// <summary>What a hand that has won is called, and its points: those of the best name, and one more for each other.</summary>
public sealed record Reckoning(string Title, string Sum, int Points)
{
    /// <param name="hand">Complete.</param>
    /// <param name="wonBefore">The same player has won the match before this one.</param>
    /// <param name="drewIt">He drew the last card himself.</param>
    public static Reckoning Of(Hand hand, bool wonBefore, bool drewIt)
    {
        const int Pairs = 10, Plain = 2;
        (string Name, int Points, bool Holds)[] all =
        [
            ("thập thành", 12, hand.Twins == Pairs),
            ("thông", 3, wonBefore),
            ("chì", 3, drewIt),
            ("có thiên khai", 3, hand.HasFour),
            ("có chíu", 3, hand.HasClaimed),
        ];
        var earned = all.Where(static name => name.Holds).ToArray();
        if (earned.Length == 0)
        {
            return new("Suông", $"{Plain} điểm", Plain);
        }

        string title = string.Join(", ", earned.Select(static name => name.Name));
        int points = earned[0].Points + earned.Length - 1;
        string sum = earned.Length == 1 ? "" : string.Join(" + ", earned.Select((name, i) => i == 0 ? name.Points : 1)) + " = ";
        return new(char.ToUpperInvariant(title[0]) + title[1..], $"{sum}{points} điểm", points);
    }
}
