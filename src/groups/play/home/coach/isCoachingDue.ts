import { FtueProgressService, FtueStep } from '../../../../registry/contracts/FtueProgressService';
import { service } from '../../../../registry/services';

/** True while each canvas is explained to new players. */
export function isCoachingDue(): boolean {
  const { doneSteps } = service(FtueProgressService);
  return doneSteps.includes(FtueStep.groupLobbyFtue) && !doneSteps.includes(FtueStep.groupSlotsFtue);
}
