import { HapticService } from '@/core/services/device/haptic_service';
import { BasePageController } from '@/core/state/base_page_controller';
import type { ValidationResult } from '@/core/utils/input_validator';

export interface FormState<Name extends string = string> {
  busy: boolean;
  /** What is wrong, and with which field. */
  wrong?: { at: Name; text: string };
}

/** A page with one form: checks before it sends, sends once however often it is tapped, and says what went wrong. */
export abstract class FormController<Name extends string, S extends FormState<Name>> extends BasePageController<S> {
  /** What the person changes is no longer wrong. */
  edit(change: Partial<S>): void {
    this.set({ ...change, wrong: undefined });
  }

  errorOf(name: Name): string | undefined {
    const { wrong } = this.state;
    return wrong?.at === name ? wrong.text : undefined;
  }

  /** False, with the first failure shown, unless every field passes. */
  protected passes(...checks: [at: Name, result: ValidationResult][]): boolean {
    const failed = checks.find(([, result]) => !result.isValid);
    if (failed) this.fail(failed[0], failed[1].errorMessage ?? '');
    return !failed;
  }

  /** Runs the work unless some is running; what it answers is shown at the field. */
  protected async send(at: Name, work: () => Promise<string | undefined>): Promise<void> {
    if (this.state.busy) return;
    HapticService.mediumImpact();
    this.set({ busy: true, wrong: undefined } as Partial<S>);
    const failure = await work().catch(() => '操作失败，请稍后重试');
    this.set({ busy: false } as Partial<S>);
    if (failure === undefined) HapticService.mediumImpact();
    else this.fail(at, failure);
  }

  private fail(at: Name, text: string): void {
    this.set({ wrong: { at, text } } as Partial<S>);
  }
}
