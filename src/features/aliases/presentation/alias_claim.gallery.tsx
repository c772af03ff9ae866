/*
 * Lays out the claim of an alias as a set of still samples, one for each step and verdict that it
 * can reach. Each entry of a table holds just the fields that differ from the initial state; the
 * component lays them over it and hands the result to the same content and scaffold that the real
 * page uses. The actions do nothing, so no sample leaves its step and no controller or wallet is
 * needed.
 */
import { AliasCost } from '#/core/aliases/alias_service';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { CloseIcon } from '#/design_system/icons/icons';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { AliasMessages } from '#/l10n/alias_messages';
import { AliasFlowContent } from './alias_flow_content';
import { AliasState } from './alias_state';

const press = () => {};
/**
 * The content asks for these four methods alone, so a plain object can stand in for the
 * controller.
 */
const actions = { inputChanged: press, continueToConfirm: press, back: press, register: async () => {} };
const address = `ZxBvJDuF${'a'.repeat(83)}nrMTBp`;
/**
 * 25 characters, the most that a new alias may have, to show how the widest name wraps.
 */
const longest = 'abcdefghijklmnopqrstuvwxy';
const cost = AliasCost.fromReward(1_234_567_890_123_456n);
const { isAvailable, isTaken } = AliasMessages;

/**
 * The keys are both the titles and the React keys of the samples, so they have to differ.
 */
const states: Readonly<Record<string, Partial<AliasState>>> = {
  'nothing typed': { flow: 'claim' },
  'being checked': { flow: 'claim', input: 'alice7', status: 'checking' },
  'can be had': {
    flow: 'claim',
    input: longest,
    status: 'available',
    message: isAvailable(`@${longest}`),
    cost,
  },
  'somebody else has it': {
    flow: 'claim',
    input: longest,
    status: 'taken',
    message: isTaken(`@${longest}`),
  },
  'no alias': {
    flow: 'claim',
    input: 'alice',
    status: 'invalid',
    message: 'Aliases under 6 characters are reserved.',
  },
  'what it costs': { flow: 'confirm', input: 'alice7', cost: AliasCost.fromReward(0n) },
  'was refused': { flow: 'confirm', input: longest, cost, message: AliasMessages.notEnoughMoney },
  'is being registered': { flow: 'pending', input: longest },
  'may be paid for': {
    flow: 'unclear',
    input: longest,
    message: new BroadcastUncertainFailure('').localizedMessage(),
  },
  registered: { flow: 'done', input: 'alice7' },
};

export default function AliasClaim() {
  return (
    <Samples>
      {Object.entries(states).map(([title, changes]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 780, margin: '0 -20px' }}>
            <ZareriScaffold title={AliasMessages.aliases} backIcon={CloseIcon} onBack={press}>
              <AliasFlowContent
                state={AliasState.initial.copyWith(changes)}
                address={address}
                actions={actions}
                onDone={press}
              />
            </ZareriScaffold>
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
