/*
 * Shows the question a ticket began with: its category and status, the full text, the linked
 * top-ups and the attachments. Orders and attachments appear only if there are some. Of several
 * orders just the first shows until the person unfolds the rest, and that choice is kept outside
 * the components, by ticket id, so it is still there when the ticket is opened again.
 */
import { ChevronDown, ChevronUp, ClipboardList, Paperclip, Wallet } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { ServiceTicket, TicketRechargeOrder } from '@/domain/models/ticket';
import { dragWithMouse } from '@/kit/sliding/drag_scroll';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { StateChip } from '@/kit/widgets/marks';
import { NameLine, Words } from '@/kit/widgets/rows';
import { yuan } from '@/shared/money/money';
import { AttachmentView } from '../attachment_view';
import styles from './original_feedback.module.css';
import { StatusChip } from './ticket_status';

/** Tickets whose linked orders the person has unfolded. */
const unfolded = new Set<number>();

/** What was asked, whole, above what was said about it. */
export const OriginalFeedback = ({ ticket }: { ticket: ServiceTicket }) => (
  <section className={styles.asked} aria-label="原始反馈">
    <header className={styles.head}>
      <IconBox of={ClipboardList} hue="var(--brand)" size={38} />
      <div className={styles.name}>
        <h2>原始反馈</h2>
        <p>客服会基于以下信息处理</p>
      </div>
      {ticket.categoryName && (
        <StateChip look="bad">
          <Words>{ticket.categoryName}</Words>
        </StateChip>
      )}
      <StatusChip status={ticket.status} />
    </header>
    <p className={styles.words}>{ticket.description}</p>
    {ticket.orders.length > 0 && <LinkedOrders id={ticket.id} orders={ticket.orders} />}
    {ticket.attachments.length > 0 && <Attachments of={ticket} />}
  </section>
);

function LinkedOrders({ id, orders }: { id: number; orders: readonly TicketRechargeOrder[] }) {
  // The set is read only when the component mounts; from then on toggle keeps both in step.
  const [isWhole, setWhole] = useState(unfolded.has(id));
  // Never negative, because the parent leaves this out for an empty list. With 3 orders it is 2:
  // one order shows, and the button offers the other 2. With 1 order it is 0, so there is no
  // button and the chip says '已关联' at once.
  const more = orders.length - 1;
  const toggle = () => {
    // Set.delete answers whether the id was there. If so, this call has already folded the list;
    // if not, the id is added.
    if (!unfolded.delete(id)) unfolded.add(id);
    setWhole(unfolded.has(id));
  };
  // An undefined end makes slice return the whole list, so unfolded shows each order and folded
  // only the first.
  return (
    <div className={styles.linked}>
      <h3 className={styles.title}>
        <Icon of={Wallet} size={16} />
        {more > 0 ? `关联充值订单 ${orders.length} 笔` : '关联充值订单'}
        <StateChip look="good">{isWhole || more === 0 ? '已关联' : '默认显示1笔'}</StateChip>
      </h3>
      {orders.slice(0, isWhole ? undefined : 1).map((order) => (
        <LinkedOrder key={order.id} order={order} />
      ))}
      {more > 0 && (
        <button type="button" aria-expanded={isWhole} onClick={toggle}>
          {isWhole ? '收起订单' : `查看其余 ${more} 笔`}
          <Icon of={isWhole ? ChevronUp : ChevronDown} size={14} />
        </button>
      )}
    </div>
  );
}

/**
 * Without a description the general word for a top-up stands in. A payTime below 1 means still in
 * progress, the same limit the order picker uses.
 */
const LinkedOrder = ({ order: { description, price, orderNumber, payTime } }: { order: TicketRechargeOrder }) => (
  <div className={styles.order}>
    <NameLine apart className={styles.what}>
      <Words>{description || '充值订单'}</Words>
      <b>¥{yuan(price)}</b>
    </NameLine>
    <NameLine apart className={styles.number}>
      <Words>订单号：{orderNumber}</Words>
      <StateChip look={payTime < 1 ? 'wait' : 'good'}>{payTime < 1 ? '处理中' : '已完成'}</StateChip>
    </NameLine>
  </div>
);

function Attachments({ of: { attachments } }: { of: ServiceTicket }) {
  const strip = useRef<HTMLDivElement>(null);
  // The strip is rendered unconditionally, so the ref is set when the effect runs. What
  // dragWithMouse returns goes to React as the effect's cleanup, so keep the short arrow form.
  useEffect(() => dragWithMouse(strip.current!), []);
  return (
    <div className={styles.files}>
      <h3 className={styles.title}>
        <Icon of={Paperclip} size={16} />
        附件 {attachments.length}
      </h3>
      <div ref={strip} className={styles.strip}>
        {attachments.map((attachment, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: what was sent never changes its place.
          <span key={place} className={styles.file}>
            <AttachmentView attachment={attachment} />
          </span>
        ))}
      </div>
    </div>
  );
}
