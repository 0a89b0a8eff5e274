/*
 * Decodes service notices and groups them by type. `AnnouncementData.fromJson` takes an object
 * whose keys are type numbers and whose values are lists, and builds the map that `getByType` and
 * the named selectors read. The button checks work on a single notice.
 */
import { isObject, parseInteger, parseList, RecordError, type RecordOf, record, text, truth, whole } from '../parse';

const announcement = record({
  id: whole,
  title: text,
  content: text,
  announcement_type: whole,
  display_style: whole, // how often it pops up
  display_terminal: text,
  display_type: whole, // pop-up or banner
  jump_type: whole,
  status: whole,
  is_parameter: truth,
  button1: truth,
  button_title1: text,
  button_jump_type1: whole,
  button_jump_column1: whole,
  button_jump_param1: text,
  button2: truth,
  button_title2: text,
  button_jump_type2: whole,
  button_jump_column2: whole,
  button_jump_param2: text,
  created_at: text.or(null),
  updated_at: text.or(null),
});
export type Announcement = RecordOf<typeof announcement>;

export const Announcement = {
  ...announcement,
  // The flag alone is not enough: a button without a title counts as absent.
  hasButton1: (notice: Announcement) => notice.button1 && notice.button_title1 !== '',
  hasButton2: (notice: Announcement) => notice.button2 && notice.button_title2 !== '',
  hasTwoButtons: (notice: Announcement) => Announcement.hasButton1(notice) && Announcement.hasButton2(notice),
  // Means the first button alone; a notice with only the second gives false.
  hasSingleButton: (notice: Announcement) => Announcement.hasButton1(notice) && !Announcement.hasButton2(notice),
};

/** The notices by their type. */
export interface AnnouncementData {
  readonly announcements: ReadonlyMap<number, readonly Announcement[]>;
}

/**
 * Returns a function so that `AnnouncementData` is looked up at the call. The selectors are
 * created while that constant is still being initialised, when reading it would throw.
 */
const ofType = (type: number) => (data: AnnouncementData) => AnnouncementData.getByType(data, type);

export const AnnouncementData = {
  fromJson(json: unknown): AnnouncementData {
    // Only a wrong outer shape throws here.
    if (!isObject(json)) throw RecordError.of('an object', json);
    const announcements = new Map<number, readonly Announcement[]>();
    for (const [key, notices] of Object.entries(json)) {
      const type = parseInteger(key);
      // A key that is no integer, or a value that is no list, is skipped without affecting the
      // other types.
      if (type !== null && Array.isArray(notices)) announcements.set(type, parseList(notices, Announcement.fromJson));
    }
    return { announcements };
  },
  isNotEmpty: (data: AnnouncementData) => data.announcements.size > 0,
  // A type that was not sent gives an empty list, so callers need no check for undefined.
  getByType: (data: AnnouncementData, type: number): readonly Announcement[] => data.announcements.get(type) ?? [],
  systemAnnouncements: ofType(1),
  activityAnnouncements: ofType(2),
  communityAnnouncements: ofType(4),
  gameAnnouncements: ofType(5),
  vipRechargeAnnouncements: ofType(7),
  walletRechargeAnnouncements: ofType(8),
};
