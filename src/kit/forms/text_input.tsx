/*
 * Joins a native input or textarea to a `Writing`, which decides what stays of the typed text. A
 * change goes from the element through `writing.read` to `onChange`; the owner's `value` returns
 * through `writing.show`. React never gets `value` as a prop of the element, so the text is
 * written only by way of the `Paper`.
 */
import {
  type ComponentProps,
  type Ref,
  type RefObject,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { Limits } from './edit';
import { type Paper, Writing } from './writing';

type Field = HTMLInputElement | HTMLTextAreaElement;

export interface Written extends Limits {
  value: string;
  onChange: (text: string) => void;
}

/** Everything about a field but its text, which goes its own way. */
type Rest<Tag extends 'input' | 'textarea'> = Omit<
  ComponentProps<Tag>,
  'value' | 'defaultValue' | 'onChange' | 'onInput' | 'onCompositionEnd' | 'maxLength'
>;
export type TextInputProps = Rest<'input'> & Written;
export type TextLinesProps = Rest<'textarea'> & Written;

/**
 * Made before the element is mounted, so each member looks up `field.current` when it is called.
 */
const paperOf = (field: RefObject<Field | null>): Paper => ({
  get element() {
    return field.current;
  },
  text: () => field.current!.value,
  // `selectionEnd` is null for input types without a text selection; the end of the text stands
  // in.
  caret: () => field.current!.selectionEnd ?? field.current!.value.length,
  select: (start, end) => field.current!.setSelectionRange(start, end),
  insert: (text) => void document.execCommand(text === '' ? 'delete' : 'insertText', false, text),
  write: (text) => {
    field.current!.value = text;
  },
});

function useWriting<Element extends Field>(ref: Ref<Element> | undefined, { value, onChange, ...limits }: Written) {
  const field = useRef<Element>(null);
  useImperativeHandle(ref, () => field.current!);
  // One `Writing` lasts as long as the component, because it remembers what stood in the field.
  const [writing] = useState(() => new Writing(paperOf(field), limits, onChange));
  // Runs after each render, with the new limits set before the text is shown. When the owner hands
  // back what was just typed, `show` does nothing and the caret stays.
  useLayoutEffect(() => {
    writing.limits = limits;
    writing.onChange = onChange;
    writing.show(value);
  });
  return { ref: field, onInput: writing.read, onCompositionEnd: writing.read };
}

/** A line that somebody writes, without any look. Every such field of the client is one. */
export const TextInput = ({ ref, value, onChange, longest, sizeOf, take, ...rest }: TextInputProps) => (
  <input autoComplete="off" {...rest} {...useWriting(ref, { value, onChange, longest, sizeOf, take })} />
);

/** The same for more than a line. */
export const TextLines = ({ ref, value, onChange, longest, sizeOf, take, ...rest }: TextLinesProps) => (
  <textarea {...rest} {...useWriting(ref, { value, onChange, longest, sizeOf, take })} />
);
