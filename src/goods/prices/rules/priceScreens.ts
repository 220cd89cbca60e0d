export { PriceRuleEditScreen } from './PriceRuleEditScreen';
export { PriceTypeEditScreen } from './PriceTypeEditScreen';
export { PriceTypeRulesScreen } from './PriceTypeRulesScreen';
export { PriceTypeScreen } from './PriceTypeScreen';
