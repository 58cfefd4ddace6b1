using System.Globalization;

namespace Korval.Look;

/// <summary>
/// Adds thousands separators to an amount while the player types it. Without a <see cref="MaxAmount"/>, text that is not a valid amount
/// stays unchanged, because a correction could produce an amount that the player does not want.
/// </summary>
public sealed class AmountField : Component
{
    private const int MaxDigits = 18;
    private bool isFormatting;

    public Action? Changed { get; set; }

    /// <summary>A higher amount changes to this maximum, and all characters except digits are removed. Null allows any amount.</summary>
    public long? MaxAmount { get; init; }

    private TextField Field => Node.Get<TextField>();

    /// <summary>The typed amount, or null if the text is not a whole number above 0.</summary>
    public long? Amount
    {
        get
        {
            string digits = Field.Text.Replace(",", "");
            bool isNumber = long.TryParse(digits, NumberStyles.None, CultureInfo.InvariantCulture, out long amount);
            return isNumber && amount > 0 ? amount : null;
        }
    }

    protected override void OnCreated() => Field.Changed = GroupDigits;

    private void GroupDigits(string typed)
    {
        string digits = MaxAmount == null ? RemoveGroupSeparators(typed) : new([.. typed.Where(char.IsAsciiDigit)]);
        if (!isFormatting && digits.Length <= MaxDigits && digits.All(char.IsAsciiDigit))
        {
            int digitsAfterCaret = typed[Field.Selection.Start..].Count(char.IsAsciiDigit);
            isFormatting = true;
            if (digits.Length == 0)
            {
                Field.Text = "";
            }
            else
            {
                long amount = Math.Min(long.Parse(digits, CultureInfo.InvariantCulture), MaxAmount ?? long.MaxValue);
                Field.Text = amount.ToString("N0", CultureInfo.InvariantCulture);
            }

            isFormatting = false;
            Field.Select(FindCaretIndex(Field.Text, digitsAfterCaret), 0); // keeps the caret in front of the same digits
        }

        Changed?.Invoke();
    }

    // Vietnamese players write 1.000.000 or 1 000 000. A dot counts as a separator only if exactly three digits follow.
    private static string RemoveGroupSeparators(string typed)
    {
        string[] groups = typed.Replace(",", "").Replace(" ", "").Split('.');
        return groups[0].Length > 0 && groups.Skip(1).All(static group => group.Length == 3) ? string.Concat(groups) : typed;
    }

    private static int FindCaretIndex(string text, int digitsAfterCaret)
    {
        int index = text.Length;
        while (digitsAfterCaret > 0 && index > 0)
        {
            digitsAfterCaret -= text[--index] == ',' ? 0 : 1;
        }

        return index;
    }
}
