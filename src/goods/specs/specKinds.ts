import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { type DictKey, DictType } from '../../db/DictType';

export type SpecKind = 'color' | 'size';

type Texts = Record<
  'title' | 'addGroup' | 'groupNameHint' | 'showStopped' | 'search' | 'inUse' | 'stopped',
  TextKey
>;

interface Spec {
  /** How the shop calls it, which may have given it another name. */
  dimension: 'spec1' | 'spec2';
  groupKey: DictKey;
  right: string;
  changed: string;
  /** The keys of the texts while the dimension has its own name. */
  texts: Texts;
  groupEditor: string;
}

/** What differs between colours and sizes. */
export const specKinds: Record<SpecKind, Spec> = {
  color: {
    dimension: 'spec1',
    groupKey: 'colorGroup',
    right: Features.color.edit,
    changed: EventTypes.SYNC_COLOR,
    groupEditor: 'EditColorGroupScreen',
    texts: {
      title: 'colorGroup',
      addGroup: 'addColorGroup',
      groupNameHint: 'inputColorGroupName',
      showStopped: 'showStopColorGroup',
      search: 'searchByColor',
      inUse: 'useColor',
      stopped: 'stopColor',
    },
  },
  size: {
    dimension: 'spec2',
    groupKey: 'sizeGroup',
    right: Features.size.edit,
    changed: EventTypes.SYNC_SIZE,
    groupEditor: 'EditSizeGroupScreen',
    texts: {
      title: 'sizeGroup',
      addGroup: 'addSizeGroup',
      groupNameHint: 'inoutSizeGroupName',
      showStopped: 'showDisableSizeGroup',
      search: 'searchBySize',
      inUse: 'useSize',
      stopped: 'stopSize',
    },
  },
};

export const entryTypeOf = (kind: SpecKind): number => DictType[kind];
export const groupTypeOf = (kind: SpecKind): number => DictType[specKinds[kind].groupKey];

const NEUTRAL: Omit<Texts, 'title'> = {
  addGroup: 'createSpecGroup',
  groupNameHint: 'inputSpecGroupName',
  showStopped: 'showStopSpecGroup',
  search: 'searchBySpecName',
  inUse: 'useSpec',
  stopped: 'stopSpec',
};

/** A text of the pages of colours or sizes; a dimension with a name of the shop's has neutral ones. */
export function specText(kind: SpecKind, text: keyof Texts): string {
  const { dimension, texts } = specKinds[kind];
  const { isDefault, name } = stores.commonStore[dimension];
  if (isDefault) return t(texts[text]);
  if (text !== 'title') return t(NEUTRAL[text]);
  return t('specGroupTitle', { number: kind === 'color' ? 1 : 2, name });
}
