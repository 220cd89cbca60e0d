/*
 * Holds the AI functions in the order in which they are offered, each with its text keys and the
 * screen it leads to, and leaves out those whose right the user lacks.
 */
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import type { TextKey } from '../core/texts/i18n';
import { AI_CENTER_CARD_KEYS } from '../marketing/home/aiCenterCards';

const { aiVideo, aiModel, aiTryOn } = AI_CENTER_CARD_KEYS;

interface AiFunction {
  key: 'operations' | 'texts' | keyof typeof AI_CENTER_CARD_KEYS;
  title: TextKey;
  note: TextKey;
  screen: string;
  params?: object;
  /**
   * Without a right the function is offered to everybody.
   */
  right?: string;
}

/**
 * This screen takes its heading from params.title, so an entry that leads here has to bring the
 * title along.
 */
const OUTSIDE = 'OutsideServiceScreen';

const aiFunctions: AiFunction[] = [
  {
    key: 'operations',
    title: 'operationsAssistant',
    note: 'operationsAssistantNote',
    screen: 'OperationsAssistant',
    right: Features.customer.operations,
  },
  {
    key: 'texts',
    title: 'aiMarketingTexts',
    note: 'aiMarketingTextsNote',
    screen: 'AiMarketingStack',
  },
  { key: aiTryOn, title: 'aiTryOn', note: 'aiTryOnNote', screen: 'AiTryOnScreen' },
  {
    key: aiVideo,
    title: 'aiVideo',
    note: 'aiVideoNote',
    screen: OUTSIDE,
    params: { title: 'aiVideo' },
  },
  {
    key: aiModel,
    title: 'aiWear',
    note: 'aiWearNote',
    screen: OUTSIDE,
    params: { title: 'aiWear' },
  },
];

/** What the AI centre has for the user. */
export const offeredAiFunctions = () =>
  aiFunctions.filter(({ right }) => !right || PermissionSvc.hasPermission(right));
