/*
 * Puts a web game on the whole screen and lays the loading view, a failure or a script's question
 * over it. The page creates one controller, hands it the ways to close the page and to open a
 * further window, and draws whatever its state says. Taps return to the controller as a reload or
 * an answer. Windows that the game opens become dialogs of the router, each with a web view of its
 * own.
 */
import { Ellipsis } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { Game } from '@/domain/models/game';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { ErrorView } from '@/kit/widgets/status_view';
import type { EmbeddedWebView } from '@/platform/contract/web_view';
import { WebView } from '@/platform/page/web_view/web_view';
import { GamePlayController, type ScriptQuestion } from './game_play_controller';
import styles from './game_play_page.module.css';

/**
 * Stands in when the route is opened without a game, so the controller still has an address to
 * load.
 */
const noGame: Game = { ...Game.empty, url: 'about:blank' };

/** A window that the game has opened; it closes with its page, or by a tap beside it. */
function openWindow(view: EmbeddedWebView) {
  const entry = navigator.open({
    kind: 'dialog',
    name: 'game_window',
    closesBeside: true,
    view: () => <WebView view={view} className={styles.window} />,
  });
  // The view is disposed once the dialog's result arrives, so it makes no difference whether the
  // game or a tap beside it closed the window.
  void entry.result.then(() => view.dispose());
  // Goes back to the new window's view as its events, so a script that closes its own window
  // closes the dialog too.
  return { closeWindow: () => entry.close() };
}

/** A web game on the whole screen. */
export function GamePlayPage({ args }: RouteProps<'/game/play'>) {
  const entry = useEntry();
  const game = args?.game ?? noGame;
  const controller = useOwned(() => new GamePlayController(game, () => entry.close(), openWindow));
  const { isLoading, progress, failure, question } = useStore(controller);
  // Starting waits for the effect, so drawing alone does not take the screen or show the menu. The
  // guard is set first, so the two-step rule for going back holds from the moment the game starts
  // to load.
  useEffect(() => {
    entry.barIcons.value = 'light';
    entry.backGuard = controller.back;
    controller.start();
  }, [controller, entry]);
  // The web view stays mounted beneath the other layers, so the game goes on loading behind the
  // loading view and is not lost when a failure covers it.
  return (
    <div className={styles.page} data-theme="dark">
      <WebView view={controller.view} className={styles.view} />
      {isLoading && <Loading name={game.name} progress={progress} />}
      {failure && (
        <div className={styles.failed}>
          <ErrorView
            text={failure}
            retry={() => void controller.reload()}
            action={{ text: '返回', run: () => entry.close() }}
          />
        </div>
      )}
      {question && <Question question={question} />}
    </div>
  );
}

/**
 * The progress comes in steps of at least 3 until 100, so the bar and the number move in small
 * jumps.
 */
const Loading = ({ name, progress }: { name: string; progress: number }) => (
  <div className={styles.loading} role="status" aria-label={`${name} 加载中`}>
    <div className={styles.panels}>
      <section>
        <h1>游戏加载中</h1>
        <strong>{name}</strong>
        <span className={styles.badge}>潮流游戏 · 即将进入</span>
      </section>
      <section>
        <h2>
          <Icon of={Ellipsis} size={18} />
          快捷提示
        </h2>
        <p>点击悬浮按钮打开菜单</p>
        <p>充值 / 提现 / 转换 / 重载 / 退出</p>
        <p>游戏余额可通过转换提现</p>
      </section>
    </div>
    <footer>
      首次启动可能较慢，请耐心等待
      <i>
        <b style={{ width: `${progress}%` }} />
      </i>
      <span>
        <Spinner size={15} />
        {progress}%
      </span>
    </footer>
  </div>
);

/** What the game's script asks; it waits for the answer. */
function Question({ question: { kind, text, value, answer } }: { question: ScriptQuestion }) {
  // Filled just for a prompt. For an alert or a confirm it stays null, so 确定 answers with an empty
  // string, which the controller tells apart from the undefined of 取消.
  const field = useRef<HTMLInputElement>(null);
  // Runs once after mounting, so that a prompt can be typed into at once; without a field it does
  // nothing.
  useEffect(() => field.current?.focus(), []);
  return (
    <div className={styles.barrier}>
      <section role="alertdialog" aria-label={text || '游戏消息'} className={styles.question}>
        {text !== '' && <p>{text}</p>}
        {kind === 'prompt' && <input ref={field} aria-label={text || '回答'} defaultValue={value} />}
        <div>
          {kind !== 'alert' && (
            <Button look="plain" size="middle" onClick={() => answer(undefined)}>
              取消
            </Button>
          )}
          <Button size="middle" onClick={() => answer(field.current?.value ?? '')}>
            确定
          </Button>
        </div>
      </section>
    </div>
  );
}
