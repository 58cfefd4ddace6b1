using System.Globalization;

namespace Korval.Look;

/// <summary>
/// Adds thousands separators to an amount while the player types it. Without a <see cref="MaxAmount"/>, text that is not a valid amount
/// stays unchanged, because a correction could produce an amount that the player does not want.
/// </summary>
public sealed class AmountField : Component
{
    private const int MaxDigits = 18;

    // The text of the field, with spaces instead of the commas that this class has added.
    private string typedText = "";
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
            bool isNumber = long.TryParse(FindDigits(typedText), NumberStyles.None, CultureInfo.InvariantCulture, out long amount);
            return isNumber && amount > 0 ? amount : null;
        }
    }

    protected override void OnCreated()
    {
        typedText = Field.Text;
        Field.Changed = GroupDigits;
    }

    private void GroupDigits(string text)
    {
        if (isFormatting)
        {
            return;
        }

        // The player has changed the text between these two positions.
        int caret = Field.Selection.Start;
        int changeStart = Math.Min(Field.SelectionStartBeforeChange, caret);
        bool isBackspace = changeStart < Field.SelectionStartBeforeChange;
        typedText = typedText[..changeStart] + text[changeStart..caret] + typedText[^(text.Length - caret)..];

        string? digits = MaxAmount == null ? FindDigits(typedText) ?? FindDigits(text) : new([.. text.Where(char.IsAsciiDigit)]);
        if (digits is { Length: <= MaxDigits })
        {
            int digitsAfterCaret = text[caret..].Count(char.IsAsciiDigit);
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
            typedText = Field.Text.Replace(',', ' ');
            Field.Select(FindCaretIndex(Field.Text, digitsAfterCaret, isBackspace), 0);
        }

        Changed?.Invoke();
    }

    // Returns the text without group separators, or null if it is not a whole number. Vietnamese players write 1.000.000, 1,000,000 or
    // 1 000 000. A dot or comma counts as a separator only if exactly three digits follow.
    private static string? FindDigits(string typed)
    {
        string[] groups = typed.Replace(" ", "").Split('.', ',');
        bool isGrouped = groups.Length == 1 || groups[0].Length > 0 && groups.Skip(1).All(static group => group.Length == 3);
        string digits = string.Concat(groups);
        return isGrouped && digits.All(char.IsAsciiDigit) ? digits : null;
    }

    /// <summary>Returns the index at which the caret is in front of the same digits as before.</summary>
    /// <param name="isBeforeComma">Whether the caret moves in front of a comma, so that the next Backspace deletes a digit.</param>
    private static int FindCaretIndex(string text, int digitsAfterCaret, bool isBeforeComma)
    {
        int index = text.Length;
        while (digitsAfterCaret > 0 && index > 0)
        {
            digitsAfterCaret -= text[--index] == ',' ? 0 : 1;
        }

        return isBeforeComma && index > 0 && text[index - 1] == ',' ? index - 1 : index;
    }
}
