/*
 * Fills the search page before the first search with the history, suggested tags and three
 * rankings. All data lives in the SearchIndexController that is handed down; the components read
 * their part of its state through useStore and send a pick back to it as a search. Rows of the
 * rankings do not search but open the video or the person. A list that is undefined is still on
 * its way, while an empty one has been answered, and the two are drawn differently.
 */
import { ChevronRight, Inbox, RefreshCw } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import type { User } from '@/domain/models/user';
import type { VideoModel } from '@/domain/models/video';
import { putsKeyboardAway } from '@/kit/forms/put_keyboard_away';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Words } from '@/kit/widgets/rows';
import { Spinner } from '@/kit/widgets/spinner';
import { openPerson } from '@/shared/people/open_person';
import { UserAvatar } from '@/shared/people/user_avatar';
import { openVideo } from '@/shared/player/open_video';
import { HistoryCard } from '@/shared/searching/history_card';
import { SearchCard, searchCardAction, searchWord, searchWords } from '@/shared/searching/search_card';
import styles from './search_home.module.css';
import type { SearchIndexController } from './search_index_controller';

/** What stands under the field before anything was searched. */
export const SearchHome = ({ search }: { search: SearchIndexController }) => (
  <div className={styles.home} {...putsKeyboardAway}>
    <HistoryCard onPick={(keyword) => search.search(keyword)} />
    <GuessedTags search={search} />
    <Later>
      <HotRankings search={search} />
    </Later>
  </div>
);

/**
 * A limit on what is drawn only; the controller may hold more tags, and a new shuffle brings
 * others of them into these places.
 */
const mostTags = 12;

function GuessedTags({ search }: { search: SearchIndexController }) {
  const { guessed, isGuessing } = useStore(search, ({ guessed, isGuessing }) => ({ guessed, isGuessing }));
  // The button stays pressable while the spinner turns, because guessAgain itself returns at once
  // when a round is already under way.
  const action = (
    <button type="button" className={searchCardAction} onClick={() => void search.guessAgain()}>
      {isGuessing ? <Spinner size={14} /> : <Icon of={RefreshCw} size={14} />}
      换一换
    </button>
  );
  // Three cases share this body: undefined shows the spinner, an empty list shows the note, and
  // otherwise the first tags become buttons. A pick searches for the tag with the prefix "tag:",
  // so the tag "abc" is searched as "tag:abc".
  return (
    <SearchCard title="猜你想搜" action={action}>
      {guessed === undefined && <Waiting />}
      {guessed?.length === 0 && <p className={styles.none}>暂无数据</p>}
      <div className={searchWords}>
        {guessed?.slice(0, mostTags).map(({ id, tag }) => (
          <button key={`${id} ${tag}`} type="button" className={searchWord} onClick={() => search.search(`tag:${tag}`)}>
            <Words>{tag}</Words>
          </button>
        ))}
      </div>
    </SearchCard>
  );
}

/**
 * Each list is the name of a field in the controller's state. With "as const" these names stay
 * literal types, so RankList can index the state by them and a misspelt one does not compile.
 */
const rankings = [
  { label: '长视频', list: 'hotLongVideos' },
  { label: '短视频', list: 'hotShortVideos' },
  { label: '明星榜', list: 'starUsers' },
] as const;
type Ranking = (typeof rankings)[number];
const labelOf = ({ label }: Ranking) => label;

/** The videos of the last day and the people with the most fans. */
function HotRankings({ search }: { search: SearchIndexController }) {
  // Made once and kept, so that the bar in the card's head and the panels in its body follow the
  // same position across renders.
  const [at] = useState(() => new TabPosition());
  return (
    <SearchCard title="热门榜单" action={<TabBar at={at} tabs={rankings} look="small" />}>
      <div className={styles.rankings}>
        <TabPanels
          at={at}
          items={rankings}
          keyOf={labelOf}
          panel={({ list }) => <RankList search={search} list={list} />}
        />
      </div>
    </SearchCard>
  );
}

/**
 * The controller keeps up to 50 rows for each ranking; only the first ten of them are drawn.
 */
const mostRows = 10;

function RankList({ search, list }: { search: SearchIndexController; list: Ranking['list'] }) {
  // Reads just the one list that its tab names, which may hold videos or users, so the kind of a
  // row is settled further down.
  const rows = useStore(search, (state) => state[list]);
  // Must come before the check of the length: undefined means that the answer has not come yet,
  // and there is no length to read.
  if (!rows) return <Waiting />;
  if (rows.length === 0)
    return (
      <p className={styles.none}>
        <Icon of={Inbox} size={28} />
        暂无排行数据
      </p>
    );
  // A row with a field username is taken for a user, any other for a video. A video's row does not
  // say here whether it is long, so that is told from the name of the list.
  return (
    <ol className={styles.list}>
      {rows.slice(0, mostRows).map((row) => (
        <li key={row.id}>
          {'username' in row ? <StarRow user={row} /> : <VideoRank video={row} long={list === 'hotLongVideos'} />}
        </li>
      ))}
    </ol>
  );
}

const RankRow = ({ onPress, children }: { onPress: () => void; children: ReactNode }) => (
  <button type="button" className={styles.row} onClick={onPress}>
    {children}
  </button>
);

/**
 * Long videos go through openVideo, short ones straight to the short player's route with the model
 * as argument.
 */
const VideoRank = ({ video, long }: { video: VideoModel; long: boolean }) => (
  <RankRow onPress={() => void (long ? openVideo(video) : navigator.push('/shortvideo_player', { videoModel: video }))}>
    <span>{video.title}</span>
    <Icon of={ChevronRight} size={16} />
  </RankRow>
);

const StarRow = ({ user }: { user: User }) => (
  <RankRow onPress={() => openPerson({ user })}>
    <UserAvatar size={36} id={user.id} className={styles.face} />
    <span>{user.username}</span>
    <small>{FormatUtils.formatNum(user.ext_info.fans)} 粉丝</small>
  </RankRow>
);

const Waiting = () => (
  <div className={styles.none} role="status" aria-label="加载中">
    <Spinner size={24} brand />
  </div>
);
