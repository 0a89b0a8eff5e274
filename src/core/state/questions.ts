/**
 * Keeps the answer to an earlier question from replacing what a later one has told. What is set without a question,
 * since a person has changed it, is told with `outdate`.
 */
export class Questions {
  private asked = 0;
  private known = 0;

  /** Called with each question. The function it answers is called once the answer is there: true when it still counts. */
  ask(): () => boolean {
    const number = ++this.asked;
    return () => {
      if (number < this.known) return false;
      this.known = number;
      return true;
    };
  }

  /** No answer that is on its way counts any more. */
  outdate(): void {
    this.known = ++this.asked;
  }
}
