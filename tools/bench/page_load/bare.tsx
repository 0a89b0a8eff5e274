/*
 * Draws a fixed list with React, under the test id that marks the home.
 */
import { createRoot } from 'react-dom/client';

const names = Array.from({ length: 20 }, (_, number) => `视频 ${number + 1}`);

createRoot(document.getElementById('root')!).render(
  <ul data-testid="home">
    {names.map((name) => (
      <li key={name}>{name}</li>
    ))}
  </ul>,
);
