/** The extension's keyboard commands; none on Android, which has no commands service. */
export async function getCommands(): Promise<browser.commands.Command[]> {
  return (await browser.commands?.getAll()) ?? [];
}
