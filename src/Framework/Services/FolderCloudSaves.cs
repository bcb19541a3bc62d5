/*
 * Keeps cloud saves as files in a "cloud" folder among the player's data. A caller signs in, opens
 * a game by name and then reads, commits or deletes through the save it gets. Each of these waits
 * a frame first, so callers meet the delay of a real service.
 */
namespace Grellix.Framework;

/// <summary>A folder of the player's data that stands in for the cloud. It answers on the next frame.</summary>
public sealed class FolderCloudSaves : ICloudSaves
{
    public bool IsAvailable => true;

    public bool IsSignedIn { get; private set; }

    public string PlayerName => Environment.UserName;

    public async Task<CloudSignInStatus> SignIn()
    {
        await Wait.NextFrame();
        IsSignedIn = true;
        return CloudSignInStatus.Success;
    }

    public async Task<(CloudStatus Status, ICloudSave? Save)> Open(string name)
    {
        await Wait.NextFrame();
        // Opening touches no file, so a name that was never written opens too.
        return IsSignedIn ? (CloudStatus.Success, new FileSave(PlayerData.PathOf(Path.Combine("cloud", name)))) : (CloudStatus.AuthenticationError, null);
    }

    sealed class FileSave(string path) : ICloudSave
    {
        public async Task<(CloudStatus Status, byte[]? Bytes)> Read()
        {
            byte[]? bytes = null;
            // The bytes are filled in a frame later, so they may be returned only after this wait.
            // They stay null if reading fails.
            var status = await Do(() => bytes = PlayerData.Read(path));
            return (status, bytes);
        }

        public Task<CloudStatus> Commit(byte[] bytes, TimeSpan playedTime, string description) => Do(() => PlayerData.Replace(path, bytes));

        public Task<CloudStatus> Delete() => Do(() => File.Delete(path));

        static async Task<CloudStatus> Do(Action action)
        {
            await Wait.NextFrame();
            try
            {
                PlayerData.Guard(action);
                return CloudStatus.Success;
            }
            catch (IOException exception)
            {
                // Only input and output errors become a status.
                Log.Exception(exception, "The cloud's folder failed");
                return CloudStatus.InternalError;
            }
        }
    }
}
