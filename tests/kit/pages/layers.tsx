/*
 * Stacks screen-sized buttons through the navigator, to show which layer gets a tap. The lowest
 * button counts its presses and opens a layer of the chosen kind, while a layer's button closes
 * its own entry. A tap that fell through a layer would therefore show as a higher count.
 */
import { useState } from 'react';
import { type EntrySpec, navigator } from '@/core/router/navigator';

type Kind = EntrySpec['kind'];
const kinds: Kind[] = ['page', 'dialog', 'sheet'];
const all = { display: 'block', width: 393, height: 700, textAlign: 'center' } as const;

/** Buttons as large as the screen, one over the other. */
export function Layers() {
  const [kind, setKind] = useState<Kind>('page');
  const [opened, setOpened] = useState(0);
  const open = () => {
    setOpened(opened + 1);
    navigator.open({
      kind,
      name: `a ${kind}`,
      // `kind` is captured when the layer opens, so choosing another one later doesn't change
      // layers already open.
      view: (entry) => (
        <button type="button" style={{ ...all, background: 'var(--card)' }} onClick={() => entry.close()}>
          {kind}
        </button>
      ),
    });
  };
  return (
    <>
      <button type="button" style={all} onClick={open}>
        opened {opened}
      </button>
      {kinds.map((one) => (
        <button type="button" key={one} style={{ margin: 20 }} onClick={() => setKind(one)}>
          next a {one}
        </button>
      ))}
    </>
  );
}
