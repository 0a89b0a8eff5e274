import { useMemo } from 'react';
import { type QrMatrix, qrMatrix } from './qr_code';

interface QrViewProps {
  text: string;
  /** What a screen reader says. */
  label: string;
  className?: string;
}

function pathOf({ size, isDark, isFinder }: QrMatrix, finder: boolean): string {
  let path = '';
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) if (isDark(x, y) && isFinder(x, y) === finder) path += `M${x} ${y}h1v1h-1z`;
  return path;
}

/** A code that another phone reads from this screen; it wants a white ground. */
export function QrView({ text, label, className }: QrViewProps) {
  const matrix = useMemo(() => qrMatrix(text), [text]);
  return (
    <svg
      role="img"
      aria-label={label}
      viewBox={`0 0 ${matrix.size} ${matrix.size}`}
      shapeRendering="crispEdges"
      className={className}
    >
      <path d={pathOf(matrix, false)} fill="#212121" />
      <path d={pathOf(matrix, true)} fill="#f04142" />
    </svg>
  );
}
