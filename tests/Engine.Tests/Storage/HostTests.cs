namespace Grellix.Engine.Tests;

public class HostTests
{
    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("mailto:help@example.org?subject=Hi%20there", true)]
    [InlineData("http://example.org", false)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("/usr/bin/env", false)]
    [InlineData("--help", false)]
    public void Only_pages_and_letters_are_opened(string address, bool isOpened) => Assert.Equal(isOpened, Host.IsOpenable(address, out _));
}
