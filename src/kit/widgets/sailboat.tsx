import type { SVGProps } from 'react';

/** The client's mark. In one colour, unless `--sail`, `--jib` and `--hull` say otherwise. */
export const Sailboat = (props: SVGProps<SVGSVGElement>) => (
  <svg viewBox="0 0 36 36" aria-hidden="true" {...props}>
    <path fill="var(--sail, currentColor)" d="M17.6 4.2c5.2 3.5 9.3 9.4 10.2 15.9-3.5-.9-6.9-1.1-10.2-.7z" />
    <path fill="var(--jib, currentColor)" d="M15.3 9.4c-2.5 3.2-5.1 7.2-6.6 11.1 2.3-.7 4.5-1 6.6-1z" />
    <path
      fill="var(--hull, currentColor)"
      d="M7.4 23c3.6-1.5 6.9-1.1 10.6-.1 3.9 1 7.2 1.2 10.7-.3-1.3 3.9-5 5.6-10.6 5.6-5.7 0-9.3-1.6-10.7-5.2z"
    />
  </svg>
);
