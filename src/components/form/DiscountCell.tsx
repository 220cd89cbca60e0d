import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '../../core/texts/i18n';
import { belowNothing, unitAndOtherWay } from '../../core/texts/writtenDiscount';
import { discountWriting } from './discountWriting';
import type { RefusedText } from './FieldEdit';
import { FormEditorCell, type FormEditorCellProps } from './FormEditorCell';
import { isDiscountMeant } from './isDiscountMeant';

interface Props extends FormEditorCellProps {
  isInTenths?: boolean;
  /** Hears what is being typed, and nothing once that has ended. */
  onTyped?: (percent?: string) => void;
}

/**
 * The row of forms for a discount. `value` and all handlers have the percentage that is paid, whatever
 * the user's language has him type.
 */
export function DiscountCell({ isInTenths, onTyped, ...props }: Props) {
  const { onValueChangeCheck, onValueChange } = props;
  const { write, read, unit } = discountWriting(isInTenths);
  const [written, setWritten] = useState<string>();
  const typed = written === undefined ? undefined : read(written);
  const value = props.value ?? '';
  const tell = useEffectEvent((percent?: string) => onTyped?.(percent));
  useEffect(() => {
    tell(typed);
    return () => tell();
  }, [typed]);

  /** A refusal may say what to show in place of the text. */
  const inWriting = (answer?: string | RefusedText | null) =>
    typeof answer === 'object' && answer?.echoValue !== undefined
      ? { ...answer, echoValue: write(answer.echoValue) }
      : answer;

  /** What isn't taken stands beside the field no longer. */
  function check(text: string) {
    const refusal = belowNothing(read(text)) ?? inWriting(onValueChangeCheck?.(read(text)));
    if (refusal) setWritten(undefined);
    return refusal;
  }

  async function take(text: string) {
    const paid = read(text);
    const isMeant = isDiscountMeant(paid, value);
    const isTaken = isMeant === true || (await isMeant);
    setWritten(undefined);
    if (!isTaken) return { errorMessage: t('discountUnchanged'), echoValue: write(value) };
    const answer = inWriting(await onValueChange?.(paid));
    // Typed as 8, it is shown as 80, also where that stood there before.
    return answer ?? { errorMessage: '', echoValue: write(paid) };
  }

  return (
    <FormEditorCell
      {...props}
      type="num"
      value={write(value)}
      valSubfix={unitAndOtherWay(unit(written), typed ?? value)}
      onType={setWritten}
      onValueChangeCheck={check}
      onValueChange={take}
    />
  );
}
