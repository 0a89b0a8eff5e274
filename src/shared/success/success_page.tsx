/**
 * Draws nothing: a component without props that returns null wherever it is mounted.
 */
export const SuccessPage = () => null;
