/*
 * Draws a draggable ball with a menu while `phone.gameMenu` holds a function, and sends the chosen
 * entry through that function to the client. The ball's pointer events share one `drag` ref:
 * pressing fills it, moving shifts the menu, and the click that ends the gesture reads it to tell
 * a tap from a drag.
 */
import { ArrowLeftRight, Banknote, Gamepad2, LogOut, RotateCw, WalletCards } from 'lucide-react';
import { type PointerEvent, useRef, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import { localPoint } from '@/shared/player/controls/local_point';
import { Icon } from '@/shared/widgets/icon';
import type { SimulatedPhone } from '../phone';
import styles from './game_menu.module.css';

const entries = [
  { icon: WalletCards, label: '充值', method: 'navigate', args: '/my/recharge' },
  { icon: Banknote, label: '提现', method: 'navigate', args: '/my/cash' },
  { icon: ArrowLeftRight, label: '转换', method: 'navigate', args: '/my/moneyconvert' },
  { icon: RotateCw, label: '重载', method: 'reload' },
  { icon: LogOut, label: '退出', method: 'exit' },
];

/**
 * Climbs from the ball over the menu to the element around both, so the ball must stay a direct
 * child of the menu.
 */
const screenOf = (event: PointerEvent) => event.currentTarget.parentElement!.parentElement!;

/** The floating menu over a game, a native component beside the client. It can be dragged out of the way. */
export function GameMenu({ phone }: { phone: SimulatedPhone }) {
  const client = useValue(phone.gameMenu);
  const [open, setOpen] = useState(false);
  const [place, setPlace] = useState({ x: 0, y: 0 });
  // Holds the pointer's position less the menu's offset at the press. Pressed at 300 with an
  // offset of -20 it keeps 320; a pointer at 250 then gives -70.
  const drag = useRef<{ x: number; y: number; moved: boolean } | undefined>(undefined);
  if (!client) return null;

  const move = (event: PointerEvent) => {
    const from = drag.current;
    if (!from) return;
    const [screen, own] = [screenOf(event), event.currentTarget];
    const at = localPoint(screen, event);
    const next = { x: at.x - from.x, y: at.y - from.y };
    // Up to 4 pixels count as a trembling tap. Once exceeded, `moved` stays true even if the
    // pointer returns.
    from.moved ||= Math.hypot(next.x - place.x, next.y - place.y) > 4;
    // The offset runs leftwards from 0: a screen 390 wide and a ball of 50 leave -324 to 0.
    // Vertically it goes half the screen's height, less the ball, either way.
    const roomX = screen.clientWidth - own.clientWidth - 16;
    const roomY = screen.clientHeight / 2 - own.clientHeight;
    if (from.moved)
      setPlace({ x: Math.min(0, Math.max(-roomX, next.x)), y: Math.min(roomY, Math.max(-roomY, next.y)) });
  };

  return (
    <div className={styles.menu} style={{ transform: `translate(${place.x}px, ${place.y}px)` }}>
      {open && (
        <div className={styles.entries} data-left={place.x < -150 || undefined}>
          {entries.map(({ icon, label, method, args }) => (
            <button
              type="button"
              key={label}
              onClick={() => {
                setOpen(false);
                void client(method, args);
              }}
            >
              <Icon of={icon} size={20} />
              {label}
            </button>
          ))}
        </div>
      )}
      <button
        type="button"
        className={styles.ball}
        aria-label="游戏菜单"
        aria-expanded={open}
        onPointerDown={(event) => {
          // Keeps the moves coming to the ball when the pointer outruns it.
          event.currentTarget.setPointerCapture(event.pointerId);
          const at = localPoint(screenOf(event), event);
          drag.current = { x: at.x - place.x, y: at.y - place.y, moved: false };
        }}
        onPointerMove={move}
        onClick={() => {
          // A click from the keyboard has no drag behind it and toggles the menu too.
          if (!drag.current?.moved) setOpen(!open);
          drag.current = undefined;
        }}
      >
        <Icon of={Gamepad2} size={24} />
      </button>
    </div>
  );
}
