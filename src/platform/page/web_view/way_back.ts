/** The pages that led to the one in a view, and the steps that were made inside of it. */
export class WayBack {
  private readonly pages: string[] = [];
  private steps = 0;

  constructor(private readonly onChange: (leadsAnywhere: boolean) => void) {}

  get hasPages(): boolean {
    return this.pages.length > 0;
  }

  get hasSteps(): boolean {
    return this.steps > 0;
  }

  leave(url: string): void {
    this.pages.push(url);
    this.tell();
  }

  /** The last page, which is behind nobody any more. */
  take(): string | undefined {
    const page = this.pages.pop();
    this.tell();
    return page;
  }

  step(count: number): void {
    this.steps = count;
    this.tell();
  }

  clear(): void {
    this.pages.length = 0;
    this.step(0);
  }

  private tell(): void {
    this.onChange(this.hasSteps || this.hasPages);
  }
}
