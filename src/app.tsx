/** The root view. */
export function VuvuDidodiDur({ version }: { version: string }) {
  return <main>Rivevir Ovuvor {version}</main>;
}
