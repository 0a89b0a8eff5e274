/*
 * Runs the companion controllers and the access store through an in-process client that signs in
 * once for all tests. Rules on its door make a path fail or wait, and spies replace the message
 * pages and the reply stream where a test needs exact content. Both are undone after each test,
 * but the companions that were saved stay. So the order counts: the second test edits the
 * companion that the first one leaves behind.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { ChatStreamService } from '@/core/services/chat_stream_service';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import { DomainResult } from '@/domain/domain_result';
import { AIMessage, AIRole } from '@/domain/models/companion';
import type { JsonObject } from '@/domain/parse';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { aiAccess } from './access/ai_access';
import { RoleDetailController } from './role/role_detail_controller';
import { RoleEditorController } from './role/role_editor_controller';
import type { Section } from './role/role_options';
import { AIChatController } from './talk/ai_chat_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  await signIn();
});
afterAll(() => client.close());
afterEach(async () => {
  vi.restoreAllMocks();
  await client.door.clearRules();
});

/**
 * Finds each option by its name in the editor's state, so the editor must have been loaded first
 * and the names must be among those the service offers.
 */
const choose = (editor: RoleEditorController, choices: Partial<Record<Section, string>>) => {
  for (const [section, name] of Object.entries(choices) as [Section, string][])
    editor.choose(section, editor.state.options.get(section)!.find((option) => option.name === name)!);
};
/**
 * Takes the first of the own companions, so the tests rest on the service listing the latest one
 * first.
 */
const newest = async () => (await CompanionRepository.own()).data!.roles[0]!;
/**
 * Joins six fields with single spaces into one line to compare. An empty introduction leaves two
 * spaces in a row, as in '女 23-27 温柔 朋友  旅伴'.
 */
const known = ({ gender, age, personality, relationship, introduction, options }: AIRole) =>
  [gender, age, personality, relationship, introduction, options.find(({ type }) => type === 'role')?.name].join(' ');

it('changes what was chosen for a companion, and keeps the rest', async () => {
  const create = new RoleEditorController(undefined, () => {});
  await create.load();
  create.set({ nickname: '阿宁', avatarPath: '/a' });
  choose(create, { gender: '女', age: '23-27', personality: '温柔', relationship: '朋友', role: '旅伴' });
  await create.save();
  expect(known(await newest())).toBe('女 23-27 温柔 朋友  旅伴');

  // Each call starts a new editor from the saved companion, so the changes add up from one
  // expectation to the next. The tag put on and taken off again shows that hasWords follows the
  // tags in both directions before the real change is made.
  const change = async (how: (editor: RoleEditorController) => void) => {
    const editor = new RoleEditorController(await newest(), () => {});
    await editor.load();
    const tag = editor.state.options.get('personality_tag')![0]!;
    editor.toggleTag(tag);
    expect(editor.hasWords()).toBe(true);
    editor.toggleTag(tag);
    expect(editor.hasWords()).toBe(false);
    how(editor);
    await editor.save();
    return known(await newest());
  };
  // Two sections are chosen; 女, 23-27 and 朋友 must come through the save from the companion as it
  // was.
  expect(await change((editor) => choose(editor, { personality: '幽默', role: '读书伙伴' }))).toBe(
    '女 23-27 幽默 朋友  读书伙伴',
  );
  // Choices and written words go into the same save here, while 读书伙伴 from the change before has to
  // survive.
  const describe = (editor: RoleEditorController) => {
    choose(editor, { age: '28-32', personality: '温柔' });
    editor.write('introduction', '爱走远路');
  };
  expect(await change(describe)).toBe('女 28-32 温柔 朋友 爱走远路 读书伙伴');
  expect(await change((editor) => editor.write('introduction', '也爱回家'))).toBe(
    '女 28-32 温柔 朋友 也爱回家 读书伙伴',
  );
});

it('offers no form that would forget what the service could not tell', async () => {
  await client.door.rule({ path: '/ai/option_list', status: 500 });
  const editor = new RoleEditorController(await newest(), () => {});
  await editor.load();
  expect(editor.state.failure).not.toBe('');
  await client.door.clearRules();
  await editor.load();
  // The same editor must recover: a second load clears the failure and fills in the gender from
  // the companion again.
  expect([editor.state.failure, editor.state.chosen.gender?.name]).toEqual(['', '女']);
});

const said = (id: number, content = `第${id}句`) => AIMessage.of({ id, role: 'assistant', content });

it('shows a reply once, and an earlier one of the same words as well', async () => {
  // Page 1 holds ids 3 and 4, page 2 holds 1, 2 and 5, page 3 nothing. Id 2 has the same words as
  // the streamed reply but is an older line, so 在的 is expected twice; 在吗 is both said live and on
  // page 2, and is expected once.
  const pages = [[said(3), said(4)], [said(1), said(2, '在的'), said(5, '在吗')], []];
  vi.spyOn(CompanionRepository, 'messages').mockImplementation(async (_, __, page) =>
    DomainResult.success(pages[page - 1]!),
  );
  vi.spyOn(ChatStreamService, 'joinAIChat').mockImplementation(async (_, { onFrame }) => {
    onFrame({ type: 'chunk', content: '在的' });
    onFrame({ type: 'done' });
  });
  const chat = new AIChatController(AIRole.of({ id: 1 }), 'one', () => {});
  await chat.loadOlder();
  chat.say('在吗');
  await chat.loadOlder();
  expect(chat.state.messages.map(({ content }) => content)).toEqual([
    '第1句',
    '在的',
    '第3句',
    '第4句',
    '在吗',
    '在的',
  ]);
});

it('loses no words while the other side speaks, or when it refuses', async () => {
  // Keeps the refusal callback, so the test decides when the service says no. Nothing is awaited
  // in between, so offer has to reach the stream at once.
  let refuse = (_: JsonObject) => {};
  vi.spyOn(ChatStreamService, 'joinAIChat').mockImplementation(async (_, { onAccessDenied }) => {
    refuse = onAccessDenied;
  });
  const chat = new AIChatController(AIRole.of({ id: 1 }), '', () => {});
  chat.offer('早上好');
  chat.set({ text: '吃了吗' });
  chat.offer('拥抱');
  refuse({});
  // Traced: 早上好 is sent, 吃了吗 is typed, and 拥抱, offered during the open turn, is added to the text.
  // The refusal puts the sent words back in front with a space and takes their message out of the
  // talk.
  expect([chat.state.text, chat.state.messages]).toEqual(['早上好 吃了吗拥抱', []]);
});

it('keeps a heart that is newer than what the service tells of the companion', async () => {
  const [role] = (await CompanionRepository.plaza()).data!.roles;
  await client.door.rule({ path: '/ai/role_plaza_detail', hold: 300 });
  const page = new RoleDetailController(role!, () => {});
  const loading = page.load();
  // The heart is set once the detail request has reached the door. Earlier, the load might start
  // after the toggle and bring an answer that already knows of it.
  await vi.waitFor(async () => expect(await client.door.requests('/ai/role_plaza_detail')).toHaveLength(1));
  await page.toggleCollect();
  await loading;
  // One toggle ends at true for a companion that was not collected, so the first one of the plaza
  // must start without a heart.
  expect(page.state.isCollected).toBe(true);
});

it('does not take a lost connection for a month card without a plan', async () => {
  await client.door.rule({ path: '/ai/access_info', status: 500 });
  // Loading must still be true when the 500 comes, as this is what turns failed on; after an
  // earlier success the same error would leave it false.
  await aiAccess.refresh();
  expect(aiAccess.state.failed).toBe(true);
  await client.door.clearRules();
  await aiAccess.refresh();
  expect(aiAccess.state).toMatchObject({ failed: false, loading: false, access: { can_start_trial: true } });
});
