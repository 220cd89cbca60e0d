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
  const [typed, setTyped] = useState<string>();
  const { write, read, unit } = discountWriting(isInTenths);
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
    if (refusal) setTyped(undefined);
    return refusal;
  }

  async function take(text: string) {
    const isMeant = isDiscountMeant(read(text), value);
    const isTaken = isMeant === true || (await isMeant);
    setTyped(undefined);
    if (!isTaken) return { errorMessage: t('discountUnchanged'), echoValue: write(value) };
    return inWriting(await onValueChange?.(read(text)));
  }

  return (
    <FormEditorCell
      {...props}
      type="num"
      value={write(value)}
      valSubfix={unitAndOtherWay(unit(), typed ?? value)}
      onType={(text) => setTyped(read(text))}
      onValueChangeCheck={check}
      onValueChange={take}
    />
  );
}
