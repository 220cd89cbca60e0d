/*
 * Shows one required text row for each shop field under a common heading. Every change hands the
 * parent a new ShopInfo in which only the edited field differs.
 */
import { Fragment } from 'react';
import type { ShopInfo } from '../../stickerFunctions';
import { useTouchStickerConstant } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator, SectionHeading } from './SectionHeading';

/**
 * Sets the order of the rows. Each name is a key of both ShopInfo and the edit texts, so a new
 * field needs its label there too.
 */
const FIELDS = ['shopName', 'shopAddr', 'shopCategory'] as const;

interface Props {
  shopInfo: ShopInfo;
  onValueChange: (shopInfo: ShopInfo) => void;
}

/** The shop that customers write about. */
export function ShopInfoView({ shopInfo, onValueChange }: Props) {
  const texts = useTouchStickerConstant().edit;
  return (
    <>
      <SectionHeading title={texts.shopInfo} />
      {FIELDS.map((field) => (
        <Fragment key={field}>
          <RowSeparator />
          <EditableView
            title={texts[field]}
            value={shopInfo[field]}
            required
            onValueChange={(text) => onValueChange({ ...shopInfo, [field]: text })}
          />
        </Fragment>
      ))}
    </>
  );
}
