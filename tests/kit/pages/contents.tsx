/*
 * Holds the table of the kit's pages and the list that leads to them. The same key serves as the
 * name in the address, the name of the navigator's entry and the title of the row, so a page added
 * to the table can be reached in each of these ways.
 */
import type { ComponentType } from 'react';
import { navigator } from '@/core/router/navigator';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Advertising } from './advertising';
import { Category, Topic } from './categories';
import { Choosing } from './choosing';
import { OverPicture, UnderBar } from './collapsing';
import { Controls, Fields, States } from './controls';
import { Dialogs } from './dialogs';
import { Films } from './films';
import { FullDialogs } from './full_dialogs';
import { LateCode } from './late_code';
import { Layers } from './layers';
import { Cards, LongList, Skeletons } from './lists';
import { Money } from './money';
import { Motion } from './motion';
import { Gallery, ManyPictures, Pictures } from './pictures';
import { Tabs } from './tabs';
import { Web } from './web';
import { Words } from './words';

/**
 * A renamed key also changes the address, and the tests open pages by these names.
 */
export const pages: Record<string, ComponentType> = {
  pictures: Pictures,
  gallery: Gallery,
  many_pictures: ManyPictures,
  cards: Cards,
  long_list: LongList,
  choosing: Choosing,
  over_picture: OverPicture,
  under_bar: UnderBar,
  category: Category,
  topic: Topic,
  skeletons: Skeletons,
  motion: Motion,
  words: Words,
  controls: Controls,
  fields: Fields,
  states: States,
  money: Money,
  web: Web,
  films: Films,
  tabs: Tabs,
  dialogs: Dialogs,
  layers: Layers,
  full_dialogs: FullDialogs,
  late_code: LateCode,
  advertising: Advertising,
};

/** The kit's pages are no routes of the client. */
const openKitPage = (name: string) => navigator.open(navigator.routes.page(name, undefined));

/**
 * Its own name, "contents", is missing from the table on purpose of the lookup: main.tsx draws
 * this component for a name it does not find. A row opens its page on top of the contents, whereas
 * a changed hash closes what lies beneath.
 */
export const Contents = () => (
  <Scaffold title="组件">
    <Card style={{ margin: 'var(--space-12)' }}>
      {Object.keys(pages).map((name) => (
        <Row key={name} title={name} onPress={() => void openKitPage(name)} />
      ))}
    </Card>
  </Scaffold>
);
