import { type Edit, textOf } from '@/kit/forms/edit';
import { selectAll } from '@/kit/forms/select_all';
import { TextInput, type TextInputProps } from '@/kit/forms/text_input';
import { editedAmount } from './money';

const taking =
  (decimals: number) =>
  (edit: Edit): Edit | undefined => {
    const sum = editedAmount(textOf(edit), decimals);
    if (sum === undefined) return undefined;
    return sum === textOf(edit) ? edit : { before: '', put: sum, after: '' };
  };

interface SumInputProps extends Omit<TextInputProps, 'take' | 'longest'> {
  /** Digits after the point; 0 for whole yuan. */
  decimals?: number;
}

/** A sum of money to type; whoever comes to it types another. */
export const SumInput = ({ decimals = 2, ...rest }: SumInputProps) => (
  <TextInput
    type="text"
    inputMode={decimals > 0 ? 'decimal' : 'numeric'}
    placeholder={decimals > 0 ? '0.00' : '0'}
    onFocus={selectAll}
    {...rest}
    take={taking(decimals)}
  />
);
