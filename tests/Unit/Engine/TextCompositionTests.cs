using Korval.Look;

namespace Korval.Tests.Engine;

public sealed class TextCompositionTests : IDisposable
{
    private readonly TestHost host = new();

    public void Dispose() => host.Dispose();

    // The events of a system in their order: "?x" is a word that is still being composed, "=x" is typed text, the others are keys.
    [Theory]
    [InlineData("Linux", "?chào Enter ? =chào", "chào|")] // the key arrives before the word
    [InlineData("Mac", "?chào ? Enter =chào", "chào|")]
    [InlineData("Windows", "?chào ? =chào Enter", "chào|")]
    [InlineData("Mac", "=a ?b ? Backspace", "a")] // the key has deleted the only character of the word
    [InlineData("Mac", "=a ?b ? =b frame Backspace", "a")]
    [InlineData("Windows", "?chào leave =chào", "chào")] // the field keeps the word, which then arrives a second time
    [InlineData("Windows", "?chào leave =chào =chào", "chàochào")]
    [InlineData("Linux", "?chào leave Enter =chào", "chào|chào")]
    public void A_composed_word_is_typed_once_and_before_the_next_key(string system, string events, string expectedText)
    {
        TextField field = host.Show(Ui.Field("name", Box.InParent(0, 0, 300, 58), isMultiline: true)).Get<TextField>();
        host.Click("name");
        Input input = host.Engine.Input;
        TextComposition composition = new(input, isLinux: system == "Linux", isMac: system == "Mac");
        foreach (string entry in events.Split(' '))
        {
            switch (entry)
            {
                case ['?', .. string word]:
                    composition.SetWord(word);
                    break;
                case ['=', .. string text]:
                    composition.TypeText(text);
                    break;
                case "leave":
                    input.CommitComposition();
                    composition.AcceptWord();
                    break;
                case "frame":
                    composition.PressDelayedKeys();
                    break;
                default:
                    composition.PressKey(Enum.Parse<Key>(entry), KeyModifiers.None);
                    break;
            }
        }

        composition.PressDelayedKeys();
        host.RunFrame();
        Assert.Equal(expectedText, field.Text.Replace('\n', '|'));
    }
}
