/*
 * Records the file steps of three game sessions, then rebuilds what a power cut after each step
 * could leave and starts a game from it. ForgetfulDisk gets the steps through the static
 * PlayerData.StepDone, while the list of saves ties step counts to coins. AllStates turns the
 * steps into Files, Restore writes those to a folder, and TestGame loads them. Recording must end
 * before the states are built.
 */
namespace Grellix.Framework.Tests;

public sealed class PowerCutTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    string Played => Path.Combine(folder, "played");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void After_any_step_the_next_start_has_the_last_save_or_the_one_before() => OwnThread.Run(() =>
    {
        var disk = new ForgetfulDisk();
        PlayerData.StepDone = disk.Note;
        // The entry for zero coins keeps the list of finished saves from being empty when the cut
        // comes before the first save.
        var saves = new List<(int Steps, int Coins, bool IsForced)> { (0, 0, true) };
        for (var session = 0; session < 3; session++)
        {
            using var game = TestGame.Start(Played);
            Save(game, game.Service.SaveInBackground);
            Save(game, game.Service.SaveInBackground);
            Save(game, game.Service.SaveUserData, isForced: true);
            Save(game, game.Service.SaveInBackground);
            Save(game, () => WindowEvents.SetPaused(!WindowEvents.IsPaused), isForced: true);
        }

        // Otherwise the games started below would add their own steps to the disk.
        PlayerData.StepDone = null;
        var states = disk.AllStates().ToList();
        Assert.InRange(states.Count, 60, 1000);
        foreach (var (steps, files) in states)
        {
            var own = Directory.CreateDirectory(Path.Combine(folder, "cut")).FullName;
            files.Restore(Played, own);
            using (var game = TestGame.Start(own))
            {
                var done = saves.FindAll(save => save.Steps <= steps);
                // A background save may still be under way, so one coin may be missing, but a
                // forced save must be there. After saves of 1, 2 and a forced 3 coins, max(2, 3)
                // demands 3; after a fourth in the background, max(3, 3) still demands 3.
                var least = Math.Max(done[^1].Coins - 1, done.FindLast(static save => save.IsForced).Coins);
                Assert.True(game.Coins >= least && game.Told.Length == 0, $"After step {steps} there are {game.Coins} coins of {done[^1].Coins}, and the player hears '{game.Told}'. Files: {files}");
            }

            Directory.Delete(own, recursive: true);
        }

        void Save(TestGame game, Action save, bool isForced = false)
        {
            game.Earn(1);
            save();
            saves.Add((disk.StepCount, game.Coins, isForced));
        }
    });

    /// <summary>Remembers what a disk would: names in the order in which they were given, but perhaps not the last ones, and no content that wasn't forced.</summary>
    sealed class ForgetfulDisk
    {
        readonly List<(Files Names, bool IsForced)> steps = [(new Files([]), true)];
        /// <summary>
        /// Arrays as keys compare by reference, so the mark belongs to one written content and
        /// stays with it when the file is moved.
        /// </summary>
        readonly Dictionary<byte[], int> forcedAt = [];

        public int StepCount
        {
            get
            {
                lock (steps) return steps.Count - 1;
            }
        }

        public void Note(FileStep step)
        {
            lock (steps) Add(step);
        }

        void Add(FileStep step)
        {
            var names = new Dictionary<string, byte[]>(steps[^1].Names.Content);
            switch (step)
            {
                case FileStep.Written written: names[written.Path] = written.Content; break;
                // The count before adding is the index that this step is about to get, so a cut at
                // that index already finds the content forced.
                case FileStep.Forced file when names.TryGetValue(file.Path, out var content): forcedAt[content] = steps.Count; break;
                case FileStep.Moved(var path, var to) when names.Remove(path, out var content): names[to] = content; break;
                case FileStep.Deleted deleted: names.Remove(deleted.Path); break;
            }

            steps.Add((new Files(names), step is FileStep.Forced));
        }

        /// <summary>For a cut after each step all that may be left.</summary>
        public IEnumerable<(int Steps, Files Files)> AllStates()
        {
            for (var cut = 0; cut < steps.Count; cut++)
            {
                // Goes back from the cut to the latest forced step, since names given after that
                // may be lost. With forced steps 3 and 6, a cut at 5 yields the names of steps 5,
                // 4 and 3, and a file written at 4 but forced at 6 is there with no bytes.
                for (var known = cut; known >= 0; known--)
                {
                    var names = steps[known].Names.Content;
                    yield return (cut, new Files(names.ToDictionary(static file => file.Key, file => forcedAt.GetValueOrDefault(file.Value, int.MaxValue) <= cut ? file.Value : [])));
                    if (steps[known].IsForced) break;
                }
            }
        }
    }

    sealed record Files(Dictionary<string, byte[]> Content)
    {
        public void Restore(string from, string to)
        {
            foreach (var (path, content) in Content)
            {
                var file = path.Replace(from, to);
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                File.WriteAllBytes(file, content);
            }
        }

        public override string ToString() => string.Join(", ", Content.Select(static file => $"{Path.GetFileName(file.Key)} {file.Value.Length}"));
    }
}
