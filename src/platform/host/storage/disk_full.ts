/**
 * Recognises a full disk by the error's code or its text.
 */
export const isDiskFull = (error: unknown): boolean =>
  (error as NodeJS.ErrnoException).code === 'ENOSPC' || /ENOSPC/.test(String(error));
