// Letters: the list of them, one to read, and one to write.
//
//     game.part<MailWindow>().mail_open();                     // to read
//     game.part<MailWindow>().mail_open(mailbox.id);           // and to take, and to send
//     game.part<MailWindow>().mail_attach(spot);               // a thing of the bag goes with the letter
#pragma once

#include "core/game_host.h"
#include "play/mail/post_box.h"
#include "windows/game_window.h"

#include <optional>
#include <string>

namespace velkor {

class MailWindow final : public GameWindow {
public:
    explicit MailWindow(GameHost& game);

    void mail_open(std::optional<int64_t> mailbox = {});
    void mail_attach(const BagSpot& thing);

    std::string_view name() const override { return "mail"; }
    Heading heading() const override;
    void build(Column& body) override;
    void closed() override { _box.leave(); }
    void left_for(GameWindow& other) override;

private:
    void add_list(Column& to);
    void add_row(Column& to, const Letter& letter);
    void add_letter(Column& to, const Letter& letter);
    void add_ways(Column& body, const Letter& letter);
    void add_form(Column& to);
    std::string name_of_field(const char* field) const;
    void add_attached(Column& to);
    void add_money(Column& to);
    void add_sending(Column& body);

    Task<> send_back(std::string letter);
    Task<> destroy(std::string letter);
    void go_to_bag();
    Task<> wait_until_left();

    GameHost& _game;
    PostBox& _box;
    bool _writes = false;
    std::string _shown;  // which letter; empty for the list
    Ref<KitButton> _send;
    Life _life, _away;
};

}  // namespace velkor
