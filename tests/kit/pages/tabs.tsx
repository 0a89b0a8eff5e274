/*
 * Shows two tab bars and a set of panels that move together because they share one `TabPosition`;
 * the page itself keeps no selected tab. A third bar has a position of its own. The panels scroll
 * vertically and hold a sideways strip as well as boxes that print how much of them is visible, so
 * nested scrolling and visibility can be watched at once.
 */
import { useRef, useState } from 'react';
import { Strip } from '@/kit/sliding/strip';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { Scaffold } from '@/kit/widgets/scaffold';

const names = ['关注', '推荐', '热榜', '纪录片', '旅行', '美食', '科技'];
const tabs = names.map((label) => ({ label }));
/**
 * Used as `keyOf`: a name is its own key, so `names` must not hold duplicates.
 */
const self = (name: string) => name;

/** Says how much of it is seen. */
function Seen({ name }: { name: string }) {
  const box = useRef<HTMLDivElement>(null);
  const [fraction, setFraction] = useState(0);
  // The setter is the callback, so a reported fraction redraws the number: 0.256 reads as 26%.
  // Until the first report it reads 0%.
  useVisibleFraction(box, setFraction);
  return (
    <div ref={box} data-testid={name} style={{ height: 300, margin: 12, background: 'var(--card)' }}>
      {name} {Math.round(fraction * 100)}%
    </div>
  );
}

export function Tabs() {
  // Starts on the second tab. The bar with five tabs shares this position with seven panels, so at
  // indexes 5 and 6 it has no tab of its own to mark.
  const [at] = useState(() => new TabPosition(1));
  const [two] = useState(() => new TabPosition());
  return (
    <Scaffold title="标签页" scrolls={false}>
      <TabBar at={at} tabs={tabs} look="chips" />
      <TabBar at={at} tabs={tabs.slice(0, 5)} />
      <div style={{ padding: 12 }}>
        <TabBar at={two} tabs={[{ label: '长视频' }, { label: 'AI短剧' }]} look="segments" />
      </div>
      <TabPanels
        at={at}
        items={names}
        keyOf={self}
        panel={(name) => (
          <div style={{ height: '100%', overflow: 'auto' }} data-testid={`${name}列表`}>
            <Strip>
              {names.map((each) => (
                <div key={each} style={{ flex: 'none', width: 120, height: 60, background: 'var(--shade)' }} />
              ))}
            </Strip>
            {[1, 2, 3].map((number) => (
              <Seen key={number} name={`${name}${number}`} />
            ))}
            <button type="button" style={{ width: '100%', height: 60 }}>
              {name}按钮
            </button>
          </div>
        )}
      />
    </Scaffold>
  );
}
