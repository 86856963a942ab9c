import { DepthButton } from '../ui/buttons/DepthButton';

interface CardButtonProps {
  readonly label: string;
  readonly onTap: () => unknown;
}

/** A button for the drawing of a card. */
export const CardButton = ({ label, onTap }: CardButtonProps) => (
  <DepthButton label={label} height={34} width={88} fontSize={15} onTap={onTap} />
);
