import { DepthButton } from '../ui/buttons/DepthButton';

/** On a drawing that the player can still guess. */
export const GuessPill = ({ onTap }: { readonly onTap: () => unknown }) => (
  <DepthButton label="GUESS" height={34} width={88} fontSize={15} onTap={onTap} />
);
