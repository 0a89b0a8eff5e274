/*
 * Draws a ball over a running game and, once tapped, a list of entries above which it stays. A
 * choice goes out through the function held in `phone.gameMenu`; while that holds none, nothing is
 * drawn. Dragging changes `place`, an offset in pixels from where the menu rests.
 */
import { ArrowLeftRight, Banknote, Gamepad2, LogOut, RotateCw, WalletCards } from 'lucide-react';
import { type PointerEvent, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import { localPoint } from '@/core/utils/local_point';
import { followFinger } from '@/kit/fingers/follow_finger';
import { Icon } from '@/kit/widgets/icon';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './game_menu.module.css';

const entries = [
  { icon: WalletCards, label: '充值', method: 'navigate', args: '/my/recharge' },
  { icon: Banknote, label: '提现', method: 'navigate', args: '/my/newcashpage' },
  { icon: ArrowLeftRight, label: '转换', method: 'navigate', args: '/my/moneyconvert' },
  { icon: RotateCw, label: '重载', method: 'reload' },
  { icon: LogOut, label: '退出', method: 'exit' },
];

/** The floating menu over a game, a native component beside the client. It can be dragged out of the way. */
export function GameMenu({ phone }: { phone: SimulatedPhone }) {
  const client = useValue(phone.gameMenu);
  const [open, setOpen] = useState(false);
  const [place, setPlace] = useState({ x: 0, y: 0 });
  // Stands after the hooks, which React needs in the same order at each drawing. Returning null
  // does not unmount, so `place` and `open` are kept until the next client.
  if (!client) return null;

  const drag = (down: PointerEvent<HTMLElement>) => {
    const own = down.currentTarget;
    const screen = own.parentElement!.parentElement!;
    const from = localPoint(screen, down);
    // On a screen 390 wide with a ball of 50, `x` goes from -324 to 0.
    const roomX = screen.clientWidth - own.clientWidth - 16;
    // `offsetTop` leaves the transform out, so an earlier drag doesn't change it. At 500 on a
    // screen 800 high with a ball of 50, `y` goes from 50 - 500 = -450 to 800 - 50 - 500 = 250.
    const high = own.parentElement!.offsetTop;
    const within = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));
    followFinger(down, {
      slack: 4,
      // `place` is still the one from the drawing in which the drag began, so the finger's whole
      // way is added to it once.
      move: ({ event }) => {
        const at = localPoint(screen, event);
        setPlace({
          x: within(place.x + at.x - from.x, -roomX, 0),
          y: within(place.y + at.y - from.y, own.clientHeight - high, screen.clientHeight - own.clientHeight - high),
        });
      },
    });
  };

  // `|| undefined` leaves `data-left` out; false would be written as text, and the attribute would
  // be there.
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
        onPointerDown={drag}
        onClick={() => setOpen(!open)}
      >
        <Icon of={Gamepad2} size={24} />
      </button>
    </div>
  );
}
