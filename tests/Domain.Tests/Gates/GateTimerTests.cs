/*
 * Plays a timed gate through twice: pay, open, run out, wait for the creature, close. Time moves
 * only through PlayedGame.Wait, and the commands come in the order in which the game would send
 * them.
 */
namespace Grellix.Domain.Tests;

public sealed class GateTimerTests
{
    [Fact]
    public void A_gate_opens_for_a_while_waits_for_the_creature_and_can_be_paid_again()
    {
        using var game = new PlayedGame("meadow");
        var gate = game.Get<GateTimersModel>().Get("gate");
        Give(30, 0);
        Assert.Equal("Has not enough currencies", Assert.Throws<InvalidOperationException>(() => game.Execute(new UnlockGateTimerCommand("gate"))).Message);
        // Now both currencies suffice, but the gate still waits for the quest "errand".
        Give(30, 2);
        Assert.False(gate.CanUnlock);
        game.Write(data => data.Quests.Lookup.GetOrCreate("errand", out _).QuestFinished.Value = true);

        for (var turn = 1; turn <= 2; turn++)
        {
            Assert.True(gate.CanUnlock);
            game.Execute(new UnlockGateTimerCommand("gate"));
            // The second command must not charge again: a turn takes 10 Money and 1 gem in all.
            game.Execute(new UnlockGateTimerCommand("gate"));
            Assert.Equal((30 - 10 * turn, 2 - turn), Purse());

            PlayedGame.Wait(3);
            game.Execute(new OpenGateTimerCommand("gate"));
            Assert.Equal(20, gate.Timer);
            PlayedGame.Wait(21);
            game.Execute(new OpenGateTimerCommand("gate"));
            Assert.Equal(0, gate.Timer);
            // The time is up, but with the creature in the zone the gate stays open for 5 more
            // seconds. Once these are over and the zone is empty, it closes and can be paid anew.
            game.Execute(new CloseGateTimerCommand("gate", InZone: true));
            Assert.Equal((5, true), (gate.Timer, gate.IsOpened));
            PlayedGame.Wait(6);
            game.Execute(new CloseGateTimerCommand("gate", InZone: false));
            Assert.Equal((false, false), (gate.IsUnlocked, gate.IsOpened));
        }

        void Give(int money, int gems) => game.Write(data =>
        {
            data.Currencies.Get("Money").Amount.Value = money;
            data.Currencies.Get("HardCurrency").Amount.Value = gems;
        });

        (int, int) Purse() =>
            (game.Data.Currencies.Get("Money").Amount.Value.Value.RoundToIntUnsafe(), game.Data.Currencies.Get("HardCurrency").Amount.Value.Value.RoundToIntUnsafe());
    }
}
