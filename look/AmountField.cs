using System.Globalization;

namespace Korval.Look;

/// <summary>Writes a sum in groups of three while it is typed. What is no sum stays as typed, so that nobody gives what he did not mean.</summary>
public sealed class AmountField : Component
{
    private const int MaxDigits = 18;
    private bool isFormatting;

    public Action? Changed { get; set; }

    /// <summary>Nothing but digits can be typed, and no larger sum.</summary>
    public long? MaxAmount { get; init; }

    private TextField Field => Node.Get<TextField>();

    /// <summary>A whole number from 1 on, or none.</summary>
    public long? Amount => long.TryParse(Field.Text.Replace(",", ""), NumberStyles.None, CultureInfo.InvariantCulture, out long amount) && amount > 0 ? amount : null;

    protected override void OnCreated() => Field.Changed = GroupDigits;

    private void GroupDigits(string typed)
    {
        string digits = MaxAmount == null ? RemoveGroupSeparators(typed) : new([.. typed.Where(char.IsAsciiDigit)]);
        if (!isFormatting && digits.Length <= MaxDigits && digits.All(char.IsAsciiDigit))
        {
            int after = typed[Field.Selection.Start..].Count(char.IsAsciiDigit);
            isFormatting = true;
            Field.Text = digits.Length == 0 ? "" : Math.Min(long.Parse(digits, CultureInfo.InvariantCulture), MaxAmount ?? long.MaxValue).ToString("N0", CultureInfo.InvariantCulture);
            isFormatting = false;
            Field.Select(FindCaretIndex(Field.Text, after), 0); // the same digits stand behind the caret
        }

        Changed?.Invoke();
    }

    // Vietnamese write 1.000.000. A dot before anything but three digits belongs to no such sum.
    private static string RemoveGroupSeparators(string typed)
    {
        string[] groups = typed.Replace(",", "").Split('.');
        return groups[0].Length > 0 && groups.Skip(1).All(static group => group.Length == 3) ? string.Concat(groups) : typed;
    }

    private static int FindCaretIndex(string text, int digitsAfterCaret)
    {
        int at = text.Length;
        while (digitsAfterCaret > 0 && at > 0)
        {
            digitsAfterCaret -= text[--at] == ',' ? 0 : 1;
        }

        return at;
    }
}
