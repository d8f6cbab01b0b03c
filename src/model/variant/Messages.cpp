#include "Messages.h"

bool VmMessage::isAnswered() const
{
    return std::visit(
        [](const auto &answer) {
            if constexpr (std::is_same_v<std::decay_t<decltype(answer)>, std::monostate>)
                return false;
            else
                return answer != decltype(answer){};
        },
        result);
}

Arg SendCommand(CommandTarget *target, VmMessage message)
{
    message.result = {};
    if (target && !target->handle(message))
        target->defaultHandler(message);
    return message.result;
}
