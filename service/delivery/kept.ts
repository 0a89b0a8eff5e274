/** Results of slow work by name; the ones used longest ago go when there are too many bytes. */
export class Kept {
  /**
   * Iterates in insertion order, so the first entry is the one used longest ago.
   */
  private readonly entries = new Map<string, Promise<Uint8Array>>();
  private size = 0;

  constructor(private readonly limit: number) {}

  get(name: string, make: () => Promise<Uint8Array>): Promise<Uint8Array> {
    const found = this.entries.get(name);
    if (found) {
      // Setting the entry anew moves it to the end, last in line for shrink.
      this.entries.delete(name);
      this.entries.set(name, found);
      return found;
    }
    const made = make();
    // Stored while still pending, so a second call for the same name shares this work.
    this.entries.set(name, made);
    made.then(
      (bytes) => {
        this.size += bytes.length;
        void this.shrink();
      },
      () => this.entries.delete(name),
    );
    return made;
  }

  private async shrink(): Promise<void> {
    while (this.size > this.limit && this.entries.size > 1) {
      const [name, oldest] = this.entries.entries().next().value!;
      this.entries.delete(name);
      this.size -= (await oldest.catch(() => new Uint8Array())).length;
    }
  }
}
