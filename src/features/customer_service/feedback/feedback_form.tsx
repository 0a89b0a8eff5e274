/*
 * Draws the question form from the controller's store and hands each change straight back to it,
 * so no draft is kept in these components. The category decides whether the row for linked top-ups
 * shows, and that row opens the order picker and stores what it answers. Attachments are added and
 * removed through the controller, which does the picking and the checks. There is no submit button
 * here: the page calls submit, and while that runs the whole section is inert.
 */
import { ChevronRight, CirclePlay, Image as ImageIcon, type LucideIcon, ReceiptText, X } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { countCharacters } from '@/domain/characters';
import type { TicketCategory, TicketRechargeOrder } from '@/domain/models/ticket';
import { useGlide } from '@/kit/animation/use_glide';
import { TextArea } from '@/kit/forms/text_area';
import { Icon } from '@/kit/widgets/icon';
import { AttachmentView } from '../attachment_view';
import { mostPictures } from './attachment_rules';
import styles from './feedback_form.module.css';
import { type FeedbackFormController, isAboutTopUps, longestDescription } from './feedback_form_controller';
import { RechargeOrderPickerPage } from './recharge_order_picker_page';

interface FeedbackFormProps {
  form: FeedbackFormController;
  /**
   * May hold two entries with the same id, so the radios use id and name together, both for the
   * key and to decide which one is checked.
   */
  categories: readonly TicketCategory[];
}

/** What the person's question is about, in their words and pictures. */
export function FeedbackForm({ form, categories }: FeedbackFormProps) {
  // Inert while submitting, because submit works on values it took at the start: an edit made
  // during the upload would not be in the ticket.
  const { category, description, submitting } = useStore(form);
  return (
    <section className={styles.form} aria-label="提交反馈" inert={submitting}>
      <Title tag="必选" isNeeded>
        选择咨询类型
      </Title>
      <div className={styles.categories} role="radiogroup" aria-label="咨询类型">
        {categories.map((one) => (
          // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
          <button
            key={`${one.id} ${one.name}`}
            type="button"
            role="radio"
            aria-checked={one.id === category?.id && one.name === category.name}
            onClick={() => form.choose(one)}
          >
            {one.name}
          </button>
        ))}
      </div>
      {isAboutTopUps(category) && <RechargeOrderRow form={form} />}

      <Title tag="5-500字">问题描述</Title>
      <div className={styles.words}>
        <TextArea
          value={description}
          rows={3}
          placeholder="请描述遇到的问题、发生时间、订单号或页面位置..."
          label="问题描述"
          longest={longestDescription}
          onChange={(description) => form.set({ description })}
        />
        <small>
          {countCharacters(description)} / {longestDescription}
        </small>
      </div>

      <Title tag="选填">上传附件</Title>
      <Attachments form={form} />
    </section>
  );
}

const Title = ({ tag, isNeeded, children }: { tag: string; isNeeded?: boolean; children: ReactNode }) => (
  <h2 className={styles.title}>
    {children}
    <span className={isNeeded ? styles.needed : ''}>{tag}</span>
  </h2>
);

/**
 * Shown only while the chosen category is about top-ups; the controller drops the links when
 * another kind is chosen.
 */
function RechargeOrderRow({ form }: { form: FeedbackFormController }) {
  const orders = useStore(form, (state) => state.orders);
  const choose = async () => {
    // The picker starts from the links as they are now and works on a store of its own, so the
    // form does not change until it closes.
    const view = () => <RechargeOrderPickerPage linked={orders} />;
    const picker = navigator.open<TicketRechargeOrder[]>({
      kind: 'page',
      name: 'recharge_order_picker',
      transition: 'slide_up',
      view,
    });
    // Undefined when the person leaves without confirming; the earlier links then stay as they
    // were.
    const chosen = await picker.result;
    if (chosen) form.set({ orders: chosen });
  };
  return (
    <button
      type="button"
      className={`${styles.orders} ${orders.length > 0 ? styles.linked : ''}`}
      onClick={() => void choose()}
    >
      <Icon of={ReceiptText} size={20} className={styles.receipt} />
      <span>
        <b>{orders.length > 0 ? `已关联 ${orders.length} 笔充值订单` : '关联充值订单'}</b>
        <small>
          {orders.length > 0 ? orders.map(({ orderNumber }) => orderNumber).join('、') : '选择后会随反馈一起提交给客服'}
        </small>
      </span>
      <Icon of={ChevronRight} size={18} className={styles.on} />
    </button>
  );
}

function Attachments({ form }: { form: FeedbackFormController }) {
  const attachments = useStore(form, (state) => state.attachments);
  // Decides which add buttons show. With 2 pictures and 1 video this is 2 of 3 attachments: the
  // picture button stays because 2 is below four, and the video button goes because the counts
  // differ, which means a video is there. With pictures alone the counts are equal and a video may
  // be added.
  const pictures = attachments.filter(({ type }) => type === 'image').length;
  const place = useRef<HTMLDivElement>(null);
  useGlide(place);
  return (
    <div ref={place} className={styles.files}>
      {attachments.map((attachment) => (
        <div key={attachment.localFile} className={styles.file}>
          <AttachmentView attachment={attachment} />
          <button type="button" className={styles.remove} aria-label="移除" onClick={() => form.remove(attachment)}>
            <Icon of={X} size={10} />
          </button>
        </div>
      ))}
      {pictures < mostPictures && <Add icon={ImageIcon} label="图片" onAdd={() => void form.pickImages()} />}
      {pictures === attachments.length && <Add icon={CirclePlay} label="视频" onAdd={() => void form.pickVideo()} />}
    </div>
  );
}

const Add = ({ icon, label, onAdd }: { icon: LucideIcon; label: string; onAdd: () => void }) => (
  <button type="button" className={styles.add} onClick={onAdd}>
    <Icon of={icon} size={22} />
    {label}
  </button>
);
