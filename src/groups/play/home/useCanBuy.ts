import { mayBuyCanvas } from '../../../data/groups/canvasRules';
import { useBloc } from '../../../state/useBloc';
import type { GroupHomeBloc } from './GroupHomeBloc';

export const useCanBuy = (bloc: GroupHomeBloc): boolean =>
  useBloc(bloc, ({ canvases }) => canvases !== undefined && mayBuyCanvas(canvases));
