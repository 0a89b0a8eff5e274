/*
 * Keeps label, icon and colours of every ticket status in one table and draws the status chip from
 * it.
 */
import type { LucideIcon } from 'lucide-react';
import type { TicketStatus } from '@/domain/models/ticket';
import { StateChip, type StateLook } from '@/kit/widgets/marks';
import { CheckFilled, ClockFilled, DotFilled } from '@/kit/widgets/own_icons';

interface StatusLook {
  label: string;
  icon: LucideIcon;
  colour: string;
  chip: StateLook;
}

/**
 * The `Record` over `TicketStatus` makes the type checker ask for an entry when a status is added,
 * which is why lookups have no fallback.
 */
export const statusLooks: Readonly<Record<TicketStatus, StatusLook>> = {
  pending: { label: '待处理', icon: DotFilled, colour: '#FF4759', chip: 'bad' },
  processing: { label: '未处理', icon: ClockFilled, colour: '#F04142', chip: 'bad' },
  closed: { label: '已完结', icon: CheckFilled, colour: '#19C09A', chip: 'good' },
};

export const StatusChip = ({ status }: { status: TicketStatus }) => (
  <StateChip look={statusLooks[status].chip}>{statusLooks[status].label}</StateChip>
);
