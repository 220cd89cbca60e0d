import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { badgeOf } from '../../bill/details/cells/badgeOf';
import { isBoughtBefore } from '../../bill/details/cells/GoodsGroupStore';
import { LineParticulars } from '../../bill/details/cells/LineParticulars';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { openNum } from './DeliveryCounts';
import type { OrderDetailsStore, OrderLine } from './OrderDetailsStore';

interface Props {
  lines: OrderLine[];
  store: OrderDetailsStore;
}

/** How much of an order's goods has moved, and what is still to come. */
export const figuresOf = (
  lines: readonly OrderLine[],
  { kind, isOver }: Pick<OrderDetailsStore, 'kind' | 'isOver'>,
) => {
  const sum = (amount: (line: OrderLine) => number) => plus(0, ...lines.map(amount));
  return {
    figure: `${sum(({ deliverNum }) => deliverNum)} / ${sum(({ num }) => num)}`,
    note: `${t(kind.openTitle)} ${isOver ? 0 : sum(openNum)}`,
  };
};

/** A style of an order; a press shows its colours and sizes, and another one of them its particulars. */
export const BillDetailSPUGoodsCell = observer(function BillDetailSPUGoodsCell({
  lines,
  store,
}: Props) {
  // What is to be altered on a piece is seen without a tap.
  const [isOpen, setOpen] = useState(lines.some(({ rem }) => rem));
  const [template] = lines;
  const num = plus(0, ...lines.map((line) => line.num));
  return (
    <>
      <SavedGoodsRow
        line={template}
        {...figuresOf(lines, store)}
        mark={badgeOf(template, num)}
        isStyle
        isOpen={isOpen}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen
        ? lines.map((line) => (
            <SavedGoodsRow
              key={line.id}
              line={line}
              {...figuresOf([line], store)}
              mark={isBoughtBefore(line) ? 'boughtBefore' : undefined}
              isNested
              onPress={() => LineParticulars.show(line, true)}
            />
          ))
        : null}
    </>
  );
});
