/*
 * Runs AppUpdateFlowRunner over small rows and reads from the list of names which of them
 * finished, and in what order. Each test hands its rows to Run, which waits for the whole pass and
 * lets its exception through.
 */
namespace Grellix.Game.Tests;

public sealed class UpdateFlowTests : IDisposable
{
    readonly TestApp<GameData> app = new(static args => new GameData(args));
    readonly List<string> ran = [];

    [Theory]
    [InlineData(false, "rewards respawn levels")]
    [InlineData(true, "rewards levels")]
    public void A_pass_keeps_its_order_and_survives_a_flow_that_fails(bool isInMinigame, string expected)
    {
        app.Write(data => data.IsPlayingGalaxySkirmora = isInMinigame);
        // The failing row leaves no name, yet "levels" still runs after it.
        Run(Row("rewards"), AppUpdateFlowRunner.NotInMinigame(Row("respawn")), Row("mails", () => throw new IOException()), Row("levels"));
        Assert.Equal(expected, string.Join(' ', ran));
    }

    [Fact]
    public void Nothing_goes_on_after_a_half_written_command()
    {
        Assert.Throws<IOException>(() => Run(
            Row("rewards", () =>
            {
                // The open transaction makes the difference: the same exception now ends the pass
                // and reaches the caller.
                app.Saved.BeginTransaction();
                throw new IOException();
            }),
            Row("levels")));
        Assert.Empty(ran);
    }

    public void Dispose() => app.Dispose();

    void Run(params UpdateRow[] rows) => new AppUpdateFlowRunner(app.Data) { Rows = rows }.Execute(app.App.FlowContext, default).Done();

    UpdateRow Row(string name, Action? act = null) => new(name, _ =>
    {
        // Runs before the name is added, so a row that throws is missing from the list.
        act?.Invoke();
        ran.Add(name);
        return Task.CompletedTask;
    });
}
