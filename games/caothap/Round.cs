using Korval.CardTable;

namespace Korval.Games.CaoThap;

/// <summary>The player's running round, as far as the server has reported it. Until the first reply, the round has no cards.</summary>
internal sealed class Round(int bet)
{
    private readonly List<DealtCard> dealtCards = [];
    private GuessPrizes prizes = GuessPrizes.None;
    private bool canGuess, mayHaveGuessed, hasGuessedForPlayer;

    public int Bet { get; private set; } = bet;
    public IReadOnlyList<DealtCard> DealtCards => dealtCards;

    /// <summary>Whether the player has made a right guess, or may have made one. The first card alone wins nothing.</summary>
    public bool CanCollectPrize => mayHaveGuessed || dealtCards.Count > 1;

    /// <summary>False if the player would only get the bet back.</summary>
    public bool IsPrizeWorthCollecting => CanCollectPrize && prizes.Current != Bet;

    /// <summary>Whether the client guesses when the player runs out of time. It does so only once in a round.</summary>
    public bool WillGuessForPlayer => canGuess && !hasGuessedForPlayer;

    public bool CanGuess(Choice guess) => canGuess && prizes.IsPossible(guess);

    /// <summary>Adds the card that the server has dealt for a choice.</summary>
    public void Continue(TurnResult turn, Choice choice)
    {
        AddCard(turn.Card, choice);
        prizes = turn.Prizes;
        canGuess = turn.CanGuessAgain;
    }

    /// <summary>Takes over the server's state of the round, for example if the round began before the window was opened.</summary>
    public void Resume(RunningRound state)
    {
        if (state.Card != dealtCards.LastOrDefault()?.Card)
        {
            AddCard(state.Card, null);
        }

        Bet = state.Bet;
        prizes = state.Prizes;
        AllowAllActions();
    }

    /// <summary>Called if the client does not know what the player can do next. The server then accepts or refuses the player's choice.</summary>
    public void AllowAllActions()
    {
        canGuess = true;
        mayHaveGuessed = true;
    }

    /// <summary>Returns a random guess for a player who has run out of time. Null if no guess is possible, or at the second call.</summary>
    public Choice? GuessForPlayer(Random random)
    {
        if (!WillGuessForPlayer)
        {
            return null;
        }

        hasGuessedForPlayer = true;
        Choice[] possibleGuesses = [.. new[] { Choice.Higher, Choice.Lower }.Where(prizes.IsPossible)];
        return possibleGuesses[random.Next(possibleGuesses.Length)];
    }

    private void AddCard(int card, Choice? choice)
    {
        if (card != Cards.FaceDownCard) // the code of an invalid card
        {
            dealtCards.Add(new(card, choice));
        }
    }
}

/// <summary>A card of the round and the choice that led to it; null if the choice is unknown.</summary>
internal sealed record DealtCard(int Card, Choice? Choice);

/// <summary>What the player can choose. The values are those of a START request.</summary>
internal enum Choice { Higher, Lower, NewRound }
